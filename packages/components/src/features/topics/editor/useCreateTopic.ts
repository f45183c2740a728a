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
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

type NewTopic = {
  isPrivate: boolean
  /** The topic's first message. */
  message?: string
  /**
   * Identifies the form: retries create only one topic, even if the input has changed after a lost response.
   */
  requestId: string
  roleIds: readonly string[]
  title: string
}

export type CreatedTopic = {
  communityId: string
  /** An earlier attempt has created the topic with another visibility, and its response was lost. */
  hasOtherVisibility: boolean
  threadId: string
  threadType: string
}

/** Creates a topic in the screen's group with the selected members. The user joins it. */
export const useCreateTopic = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const [{userIds}] = useContext(MemberAndRolePickerContext)

  return async ({
    isPrivate,
    message,
    requestId,
    roleIds,
    title,
  }: NewTopic): Promise<CreatedTopic> => {
    const {threadId, threadType} = await createCommunityChat({
      chatSubType: isPrivate ? ChatSubType.PRIVATE : '',
      communityId,
      logger,
      message,
      requestId,
      roleIds: roleIds.length > 0 ? [...roleIds] : undefined,
      title,
      userIds: [...(userIds.threadParticipant ?? [])],
    })
    const hasOtherVisibility =
      threadType !== (isPrivate ? THREAD_TYPE_COMMUNITY_V2 : THREAD_TYPE_COMMUNITY)
    if (hasOtherVisibility) {
      showSnackbar({text: t(isPrivate ? 'topics:madeAsPublic' : 'topics:madeAsPrivate')})
    }
    logger.logEvent(AnalyticsEvent.CHAT_CREATED, {threadId, threadName: title, threadType})
    const threadSubType = threadType === THREAD_TYPE_COMMUNITY_V2 ? ChatSubType.PRIVATE : ''
    const thread = {
      communityId,
      ...(!hasOtherVisibility && {name: title}),
      threadId,
      threadSubType,
      threadType,
    }
    dispatch(ACTION_UPDATE_THREAD({communityId, thread, threadId}))
    void dispatch(IncrementUserInteraction('Conversations_Created'))
    dispatch(ACTION_SET_THREAD_STATE({joined: true, threadId}))
    return {communityId, hasOtherVisibility, threadId, threadType}
  }
}
