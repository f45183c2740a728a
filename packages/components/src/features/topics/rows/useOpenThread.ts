/*
 * Produces the press handler that opens a conversation. The hooks read the logger, navigation and
 * group while rendering, and the returned function then logs the tap and navigates. The
 * destination depends on the thread's type and on whether the active group is the support team's.
 */
import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {THREAD_TYPE_SUPPORT, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {selectActiveCommunityIsSupportCommunity} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

/** Opens a conversation on the screen for its type. */
export const useOpenThread = ({threadId = '', threadType = ''}: ThreadRecord) => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {communityId} = useContext(CommunityContext)
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  // The support team opens its chats as topics of its own group.
  const opensAsTopic = threadType === THREAD_TYPE_SUPPORT && isSupportGroup
  return () => {
    logger.logEvent(AnalyticsEvent.INTERESTED_CONTENT_TAPPED, {threadId, threadType})
    // A support chat in the support team's group has `opensAsTopic` true, so it goes to the topic
    // screen with the group's id, whatever `IsPrivate` says.
    if (ThreadTypeUtils.IsPrivate(threadType) && !opensAsTopic) {
      navigation.goToDirectChats_Chat(threadId, threadType)
    } else navigation.goToTopic({communityId, threadId, threadType})
  }
}
