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

/** A private chat, or that of an event which belongs to no group. */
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
  const mayAsk = hasPermission && threadType !== '' && threadType !== THREAD_TYPE_SUPPORT
  useActiveThread(threadId)
  useClearThreadNotifications(threadId)
  useNotificationPrompt(mayAsk ? NotificationPermissionsPrompt.DIRECT_CHAT_SCREEN : undefined)
  return <ChatScreenContainer />
}
