import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {THREAD_TYPE_SUPPORT, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {selectActiveCommunityIsSupportCommunity} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

/** Leads to a conversation, on the screen that its kind has. */
export const useOpenThread = ({threadId = '', threadType = ''}: ThreadRecord) => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {communityId} = useContext(CommunityContext)
  const isSupportGroup = useSelector(selectActiveCommunityIsSupportCommunity)
  // The support team answers its chats as the topics of its group.
  const isTopicOfTeam = threadType === THREAD_TYPE_SUPPORT && isSupportGroup
  return () => {
    logger.logEvent(AnalyticsEvent.INTERESTED_CONTENT_TAPPED, {threadId, threadType})
    if (ThreadTypeUtils.IsPrivate(threadType) && !isTopicOfTeam) {
      navigation.goToDirectChats_Chat(threadId, threadType)
    } else navigation.goToTopic({communityId, threadId, threadType})
  }
}
