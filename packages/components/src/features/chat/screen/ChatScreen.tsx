import {useRoute} from '@react-navigation/native'
import type {RouteOf} from '@/model/navigation/screenTable'
import {NotificationPermissionsPrompt} from '@/model/notifications/prompts/NotificationPermissionsPrompt'
import {useNotificationPrompt} from '@/model/notifications/prompts/useNotificationPrompt'
import {ChatScreenContainer} from './ChatScreenContainer'
import {ChatScreenContextProvider} from './ChatScreenContextProvider'
import {useClearThreadNotifications} from './reading/useClearThreadNotifications'
import {useActiveThread} from './useActiveThread'

/** The screen of a group's conversations: topics, announcements, and the chats of events and benefits. */
export function ChatScreen() {
  const {params} = useRoute<RouteOf<'BenefitChatScreen' | 'TopicsChatScreen'>>()
  const threadId = 'threadId' in params ? params.threadId : params.benefitId
  useActiveThread(threadId)
  useClearThreadNotifications(threadId)
  useNotificationPrompt(NotificationPermissionsPrompt.GROUP_CHAT_SCREEN)
  return (
    <ChatScreenContextProvider communityId={params.communityId} threadId={threadId}>
      <ChatScreenContainer />
    </ChatScreenContextProvider>
  )
}
