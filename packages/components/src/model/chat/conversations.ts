import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {AppThunk} from '@/model/store/thunk'
import type {ThreadRecord} from './chatRecords'
import {ACTION_SET_THREAD_STATE, ACTION_UPDATE_THREAD} from './threadsActions'
import {ChatSubType} from './threadTypes'

/** With one person, a direct chat; two people have one of them, however often it is asked for. */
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
  /** "private", or empty for a topic of the whole group */
  chatSubType: string
  communityId: string
  /** opens the conversation */
  message?: string
  /** the same for as long as the form is open, so that a lost answer doesn't make two */
  requestId: string
  roleIds?: string[]
  title: string
  userIds: string[]
}

/**
 * A topic for all of the group, or a private chat of some of its members. After a lost answer it is there
 * already, and of the type that was asked for at first.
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
  /** Texts and people of the chat when its form was read; nothing for a new one. */
  asRead?: {chatDescription?: string; chatImageUrl?: string; chatName?: string; userIds?: string[]}
  /** An empty text clears what was there; without one it stays. */
  chatDescription?: string
  chatImageUrl?: string
  chatName?: string
  removedModeratorIds?: string[]
  removedRoleIds?: string[]
  removedUserIds?: string[]
}

/** A field that is left out is one that nobody has read. */
const withNulls = (fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value ?? null]))

/** Callers name what has changed and nothing else. */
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

/** Deletes a topic; completes when it is gone for all. */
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
