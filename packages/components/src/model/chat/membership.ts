import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import type {LoggingService} from '../analytics/LoggingService'
import {FirebaseFunctionsCallable} from '../data/calls/FirebaseFunctionsCallable'
import {databasePath} from '../data/database/databasePath'
import {FirebaseDatabase} from '../data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '../data/database/serverValues'
import {writeWhileConnected} from '../data/database/writeWhileConnected'
import type {AppThunk} from '../store/thunk'
import type {PerUserThreadState} from './chatRecords'
import {ACTION_SET_THREAD_STATE, ACTION_UPDATE_THREAD} from './threadsActions'
import {ChatSubType, ThreadTypeUtils} from './threadTypes'

const topicState = (userId: string, communityId: string, threadId: string) =>
  FirebaseDatabase().ref(databasePath`/threadState/${userId}/${communityId}/${threadId}`)

const chatMember = (threadId: string, userId: string) =>
  FirebaseDatabase().ref(databasePath`/chatMembers/${threadId}/members/${userId}`)

export const readMembership = async ({
  communityId,
  threadId,
  threadType,
  userId,
}: {
  communityId: string
  threadId: string
  threadType: string
  userId: string
}) => {
  if (ThreadTypeUtils.UsesChatCollections(threadType)) {
    return (await chatMember(threadId, userId).once('value')).val() !== null
  }
  const state = await topicState(userId, communityId, threadId).once('value')
  return state.val<PerUserThreadState>()?.currentState === 'subscribed'
}

/** Fails without a line. That the person has joined is heard from the back end. */
export const FirebaseJoinConversation = (
  userId: string,
  communityId: string,
  threadId: string,
  threadType: string,
) =>
  writeWhileConnected(() =>
    ThreadTypeUtils.UsesChatCollections(threadType)
      ? chatMember(threadId, userId).update({joinTimestamp: FirebaseServerTimestamp()})
      : topicState(userId, communityId, threadId).update({
          currentState: 'subscribed',
          currentStateTimestamp: FirebaseServerTimestamp(),
        }),
  )

/** Removes somebody from a chat; oneself to leave it. */
export const FirebaseRemoveUserFromGroupChat = async (
  threadId: string,
  userId: string,
  logger: LoggingService,
) => {
  if (!threadId || !userId) return
  await FirebaseFunctionsCallable({
    isRepeatable: true,
    logger,
    name: 'api-remove',
    payload: {threadId, type: 'chatMember', userId},
  })
}

const leaveCommunityTopic = (userId: string, communityId: string, threadId: string) =>
  writeWhileConnected(() =>
    topicState(userId, communityId, threadId).update({
      currentState: 'archived',
      currentStateTimestamp: FirebaseServerTimestamp(),
      notificationSettings: null,
    }),
  )

export const FirebaseLeaveConversation = async ({
  communityId,
  logger,
  onLeave,
  threadId,
  threadType,
  userId,
}: {
  communityId: string
  logger: LoggingService
  onLeave?: () => void
  threadId: string
  threadType: string
  userId: string
}) => {
  if (ThreadTypeUtils.UsesChatCollections(threadType)) {
    await FirebaseRemoveUserFromGroupChat(threadId, userId, logger)
  } else if (communityId) await leaveCommunityTopic(userId, communityId, threadId)
  onLeave?.()
}

/** With one person, a direct chat; two people have one of them, however often it is asked for. */
export const FirebaseCreateDirectChat =
  (userIds: string[], logger: LoggingService, requestId?: string): AppThunk<Promise<string>> =>
  async dispatch => {
    const payload = {userIds, ...(requestId && {requestId})}
    const {data} = await FirebaseFunctionsCallable<{threadId?: string; threadType?: string} | null>(
      {
        isRepeatable: true,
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

/** A topic for all of the group, or a private chat of some of its members. Answers its id. */
export const createCommunityChat = async ({
  chatSubType,
  communityId,
  logger,
  message,
  requestId,
  roleIds,
  title,
  userIds,
}: {
  chatSubType: string
  communityId: string
  logger: LoggingService
  /** opens the conversation */
  message?: string
  /** the same for each try, so that a lost answer doesn't make two */
  requestId: string
  roleIds?: string[]
  title: string
  userIds: string[]
}) => {
  const {data} = await FirebaseFunctionsCallable<{threadId: string}>({
    isRepeatable: true,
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
  return data.threadId
}

type ChatChanges = {
  addedModeratorIds?: string[]
  addedRoleIds?: string[]
  addedUserIds?: string[]
  /** An empty text clears what was there; without one it stays. */
  chatDescription?: string
  chatImageUrl?: string
  chatName?: string
  removedModeratorIds?: string[]
  removedRoleIds?: string[]
  removedUserIds?: string[]
}

/** Callers name what has changed and nothing else. */
export const FirebaseUpdateGroupChat = async ({
  addedModeratorIds = [],
  addedRoleIds = [],
  addedUserIds = [],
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
    isRepeatable: true,
    logger,
    name: 'chat-updateChat',
    payload: {
      ...people,
      ...(chatDescription !== undefined && {chatDescription}),
      ...(chatImageUrl !== undefined && {chatImageUrl}),
      ...(chatName !== undefined && {chatName}),
      threadId,
    },
  })
}
