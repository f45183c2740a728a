import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {AppThunk} from '@/model/store/thunk'
import type {ThreadRecord} from './chatRecords'
import {ACTION_SET_THREAD_STATE, ACTION_UPDATE_THREAD} from './threadsActions'
import {ChatSubType} from './threadTypes'

/**
 * Creates a direct chat with one user, or a group chat with several. For a direct chat that already
 * exists, returns its id.
 */
export const FirebaseCreateDirectChat =
  (userIds: string[], logger: LoggingService, requestId?: string): AppThunk<Promise<string>> =>
  async dispatch => {
    const payload = {userIds, ...(requestId && {requestId})}
    const {data} = await FirebaseFunctionsCallable<{threadId?: string; threadType?: string} | null>(
      {
        logger,
        name: 'chat-createNewChat',
        payload,
      },
    )
    const {threadId, threadType} = data ?? {}
    if (!threadId || !threadType) throw new Error('could not create chat')
    logger.logEvent(AnalyticsEvent.CHAT_CREATED, {threadId, threadType})
    dispatch(ACTION_SET_THREAD_STATE({joined: true, threadId}))
    dispatch(ACTION_UPDATE_THREAD({communityId: '', thread: {threadType}, threadId}))
    return threadId
  }

export type TopicCreateRequest = {
  /** "private", or '' for a topic of the whole group. */
  chatSubType: string
  communityId: string
  /** The first message. */
  message?: string
  /** Stays the same while the form is open, so that a retry doesn't create a second topic. */
  requestId: string
  roleIds?: string[]
  title: string
  userIds: string[]
}

/**
 * Creates a topic for the whole group, or a private chat for some of its members. A retry with the
 * same `requestId` returns the existing one, with its original type.
 */
export const createCommunityChat = async ({
  chatSubType,
  communityId,
  logger,
  message,
  requestId,
  roleIds,
  title,
  userIds,
}: TopicCreateRequest & {logger: LoggingService}) => {
  const {data} = await FirebaseFunctionsCallable<{threadId: string; threadType: string}>({
    logger,
    name: chatSubType === ChatSubType.PRIVATE ? 'chat-createCommunityChat' : 'threads-createTopic',
    payload: {
      chatSubType,
      communityId,
      ...(message !== undefined && {message}),
      requestId,
      ...(roleIds && {roleIds}),
      title,
      userIds,
    },
  })
  return data
}

type ChatChanges = {
  addedModeratorIds?: string[]
  addedRoleIds?: string[]
  addedUserIds?: string[]
  /** Values when the form was opened, for the three-way merge; undefined for a new chat. */
  asRead?: {chatDescription?: string; chatImageUrl?: string; chatName?: string; userIds?: string[]}
  /** '' clears the description; undefined keeps it. */
  chatDescription?: string
  chatImageUrl?: string
  chatName?: string
  removedModeratorIds?: string[]
  removedRoleIds?: string[]
  removedUserIds?: string[]
}

/** Fields without a value are sent as null, because JSON drops undefined ones. */
const withNulls = (fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value ?? null]))

/** Updates only the given fields. */
export const FirebaseUpdateGroupChat = async ({
  addedModeratorIds = [],
  addedRoleIds = [],
  addedUserIds = [],
  asRead,
  chatDescription,
  chatImageUrl,
  chatName,
  logger,
  removedModeratorIds = [],
  removedRoleIds = [],
  removedUserIds = [],
  threadId,
  threadType,
}: ChatChanges & {logger: LoggingService; threadId: string; threadType: string}) => {
  const people = {
    addedModeratorIds,
    addedRoleIds,
    addedUserIds,
    removedModeratorIds,
    removedRoleIds,
    removedUserIds,
  }
  logger.logEvent(AnalyticsEvent.CHAT_EDIT_SUBMIT, {...people, threadId, threadType})
  await FirebaseFunctionsCallable({
    logger,
    name: 'chat-updateChat',
    payload: {
      ...people,
      ...(asRead && {asRead: withNulls(asRead)}),
      ...(chatDescription !== undefined && {chatDescription}),
      ...(chatImageUrl !== undefined && {chatImageUrl}),
      ...(chatName !== undefined && {chatName}),
      threadId,
    },
  })
}

/** Deletes a topic for all members. */
export const FirebaseDeleteConversation = async ({
  logger,
  onDelete,
  thread,
}: {
  logger: LoggingService
  onDelete?: () => void
  thread: ThreadRecord
}) => {
  const {communityId = '', name = '', threadId = '', threadType = ''} = thread
  logger.logEvent(AnalyticsEvent.CHAT_THREAD_DELETE, {
    communityId,
    threadId,
    threadName: name,
    threadType,
  })
  await FirebaseFunctionsCallable({
    logger,
    name: 'api-remove',
    payload: {communityId, threadId, type: 'topic'},
  })
  onDelete?.()
}
