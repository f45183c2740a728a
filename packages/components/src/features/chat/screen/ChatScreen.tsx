import {useRoute} from '@react-navigation/native'
import type {RouteOf} from '@/model/navigation/screenTable'
import {NotificationPermissionsPrompt} from '@/model/notifications/prompts/NotificationPermissionsPrompt'
import {useNotificationPrompt} from '@/model/notifications/prompts/useNotificationPrompt'
import {ChatScreenContainer} from './ChatScreenContainer'
import {ChatScreenContextProvider} from './ChatScreenContextProvider'
import {useClearThreadNotifications} from './reading/useClearThreadNotifications'
import {useActiveThread} from './useActiveThread'

/** A conversation of a group: a topic, its announcements, the chat of an event or of a benefit. */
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
