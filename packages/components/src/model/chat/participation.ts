import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import type {PerUserThreadState} from './chatRecords'
import {ThreadTypeUtils} from './threadTypes'

const getTopicStateRef = (userId: string, communityId: string, threadId: string) =>
  FirebaseDatabase().ref(databasePath`/threadState/${userId}/${communityId}/${threadId}`)

const getChatMemberRef = (threadId: string, userId: string) =>
  FirebaseDatabase().ref(databasePath`/chatMembers/${threadId}/members/${userId}`)

export const fetchIsParticipant = async ({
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
    return (await getChatMemberRef(threadId, userId).once('value')).val() !== null
  }
  const state = await getTopicStateRef(userId, communityId, threadId).once('value')
  return state.val<PerUserThreadState>()?.currentState === 'subscribed'
}

/** Joins a conversation. Rejects when offline. The listeners then update the store. */
export const FirebaseJoinConversation = (
  userId: string,
  communityId: string,
  threadId: string,
  threadType: string,
) =>
  writeWhileConnected(() =>
    ThreadTypeUtils.UsesChatCollections(threadType)
      ? getChatMemberRef(threadId, userId).update({joinTimestamp: FirebaseServerTimestamp()})
      : getTopicStateRef(userId, communityId, threadId).update({
          currentState: 'subscribed',
          currentStateTimestamp: FirebaseServerTimestamp(),
        }),
  )

/** Removes a user from a chat. Also used to leave it. */
export const FirebaseRemoveUserFromGroupChat = async (
  threadId: string,
  userId: string,
  logger: LoggingService,
) => {
  if (!threadId || !userId) return
  await FirebaseFunctionsCallable({
    logger,
    name: 'api-remove',
    payload: {threadId, type: 'chatMember', userId},
  })
}

const leaveCommunityTopic = (userId: string, communityId: string, threadId: string) =>
  writeWhileConnected(() =>
    getTopicStateRef(userId, communityId, threadId).update({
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
