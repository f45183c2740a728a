import {useRoute} from '@react-navigation/native'
import {useContext} from 'react'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {THREAD_TYPE_SUPPORT} from '@/model/chat/threadTypes'
import type {RouteOf} from '@/model/navigation/screenTable'
import {NotificationPermissionsPrompt} from '@/model/notifications/prompts/NotificationPermissionsPrompt'
import {useNotificationPrompt} from '@/model/notifications/prompts/useNotificationPrompt'
import {ChatScreenContainer} from './ChatScreenContainer'
import {ChatScreenContextProvider} from './ChatScreenContextProvider'
import {useClearThreadNotifications} from './reading/useClearThreadNotifications'
import {useActiveThread} from './useActiveThread'

/** The screen of private chats, and of chats of events without a group. */
export function DirectChatScreen() {
  const {threadId} = useRoute<RouteOf<'DirectChatScreen' | 'PublicEventChatScreen'>>().params
  return (
    <ChatScreenContextProvider threadId={threadId}>
      <InternalDirectChatScreen />
    </ChatScreenContextProvider>
  )
}

function InternalDirectChatScreen() {
  const {hasPermission, threadId, threadType} = useContext(ChatScreenContext)
  const canPrompt = hasPermission && threadType !== '' && threadType !== THREAD_TYPE_SUPPORT
  useActiveThread(threadId)
  useClearThreadNotifications(threadId)
  useNotificationPrompt(canPrompt ? NotificationPermissionsPrompt.DIRECT_CHAT_SCREEN : undefined)
  return <ChatScreenContainer />
}
