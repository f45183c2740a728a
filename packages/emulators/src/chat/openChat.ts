import type {Database} from '../database/Database.ts'
import {newId} from '../ids.ts'
import {addToChat} from './participants.ts'
import {updateRoleHolders} from './roleHolders.ts'
import type {Thread} from './threads.ts'

/** Opens the direct chat of two users. Each pair has one; a user who has left it is added again. */
export function openDirectChat(
  database: Database,
  userId: string,
  otherId: string,
  {createdAt = Date.now(), threadId = newId()} = {},
) {
  const existingId =
    database.read<string>(`chatLookup/${userId}/${otherId}`) ??
    database.read<string>(`chatLookup/${otherId}/${userId}`)
  const id = existingId ?? threadId
  const thread: Thread = {chatType: 'chatDirect', createdAt}
  database.write({
    [`chatLookup/${otherId}/${userId}`]: id,
    [`chatLookup/${userId}/${otherId}`]: id,
    ...(!existingId && {[`threads/${id}`]: thread}),
  })
  addToChat(database, id, thread, [userId, otherId], {joinedAt: createdAt})
  return id
}

export function openChat(
  database: Database,
  thread: Thread,
  {
    moderatorIds = [],
    roleIds = [],
    threadId = newId(),
    userIds,
  }: {
    moderatorIds?: readonly string[]
    roleIds?: readonly string[]
    threadId?: string
    userIds: readonly string[]
  },
) {
  const {createdAt = Date.now()} = thread
  database.write({
    [`chatMembers/${threadId}/roleIds`]: Object.fromEntries(roleIds.map(id => [id, true])),
    [`threads/${threadId}`]: {...thread, createdAt},
  })
  const options = {joinedAt: createdAt}
  addToChat(database, threadId, thread, moderatorIds, {...options, type: 'moderator'})
  const invited = {...options, byUserId: moderatorIds[0]}
  addToChat(database, threadId, thread, userIds, invited)
  updateRoleHolders(database, threadId, thread, invited)
  return threadId
}

export const joinTopic = (
  database: Database,
  groupId: string,
  threadId: string,
  userIds: readonly string[],
  joinedAt = Date.now(),
) =>
  database.write(
    Object.fromEntries(
      userIds.map(userId => [
        `threadState/${userId}/${groupId}/${threadId}`,
        {
          currentState: 'subscribed',
          currentStateTimestamp: joinedAt,
          lastReadTimestamp: joinedAt,
        },
      ]),
    ),
  )

/** Creates a topic that the whole group sees. `userIds` are subscribed to it at once. */
export function openTopic(
  database: Database,
  groupId: string,
  {
    createdAt = Date.now(),
    name,
    ownerId,
    threadId = newId(),
    userIds,
    ...fields
  }: {
    createdAt?: number
    heroImageUrl?: string
    name: string
    notes?: string
    ownerId: string
    threadId?: string
    threadSubType?: string
    userIds: readonly string[]
  },
) {
  database.write({
    [`communities/${groupId}/communityThreads/${threadId}`]: {
      ...fields,
      creationTimestamp: createdAt,
      name,
      ownerId,
    },
    [`threadStateShared/${groupId}/${threadId}/lastActivityTimestamp`]: createdAt,
  })
  joinTopic(database, groupId, threadId, [ownerId, ...userIds], createdAt)
  return threadId
}
