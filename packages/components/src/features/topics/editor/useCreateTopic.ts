import {useContext} from 'react'
import {MemberAndRolePickerContext} from '@/features/members/picker/MemberAndRolePickerContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {createCommunityChat} from '@/model/chat/conversations'
import {ACTION_SET_THREAD_STATE, ACTION_UPDATE_THREAD} from '@/model/chat/threadsActions'
import {
  ChatSubType,
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_COMMUNITY_V2,
} from '@/model/chat/threadTypes'
import {useRequestId} from '@/model/data/calls/useRequestId'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useAppDispatch} from '@/model/store/useAppDispatch'

type NewTopic = {
  isPrivate: boolean
  /** The first one. */
  message?: string
  roleIds: readonly string[]
  title: string
}

export type CreatedTopic = {communityId: string; threadId: string; threadType: string}

/** Creates a topic of the screen's group with the people that were chosen; the person has joined it. */
export const useCreateTopic = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const findRequestId = useRequestId()
  const {communityId} = useContext(CommunityContext)
  const [{userIds}] = useContext(MemberAndRolePickerContext)

  return async ({isPrivate, message, roleIds, title}: NewTopic): Promise<CreatedTopic> => {
    const threadSubType = isPrivate ? ChatSubType.PRIVATE : ''
    const threadType = isPrivate ? THREAD_TYPE_COMMUNITY_V2 : THREAD_TYPE_COMMUNITY
    const request = {
      chatSubType: threadSubType,
      communityId,
      message,
      roleIds: roleIds.length > 0 ? [...roleIds] : undefined,
      title,
      userIds: [...(userIds.threadParticipant ?? [])],
    }
    const requestId = findRequestId(request)
    const threadId = await createCommunityChat({...request, logger, requestId})
    logger.logEvent(AnalyticsEvent.CHAT_CREATED, {threadId, threadName: title, threadType})
    const thread = {communityId, name: title, threadId, threadSubType, threadType}
    dispatch(ACTION_UPDATE_THREAD({communityId, thread, threadId}))
    void dispatch(IncrementUserInteraction('Conversations_Created'))
    dispatch(ACTION_SET_THREAD_STATE({joined: true, threadId}))
    return {communityId, threadId, threadType}
  }
}
