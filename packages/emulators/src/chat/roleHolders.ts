import type {Database} from '../database/Database.ts'
import {hasBlockBetween} from '../records/blocks.ts'
import {readRoleMemberIds} from '../records/membership.ts'
import {addToChat, removeFromChat} from './participants.ts'
import {findThread, readMembers} from './threads.ts'
import type {Thread} from './threads.ts'

/** By user id: true if the user was added by a role alone, false if they were also added by name. */
type Holders = Record<string, boolean>

const listPath = (threadId: string) => `chatRoleHolders/${threadId}`

/**
 * Adds users who get one of the chat's roles. Removes users who lose their last one, unless they were also
 * added by name. Users who left the chat themselves are not added again.
 */
export function updateRoleHolders(
  database: Database,
  threadId: string,
  thread: Thread,
  {byUserId, joinedAt}: {byUserId?: string; joinedAt?: number} = {},
) {
  const roleIds = Object.keys(database.read<object>(`chatMembers/${threadId}/roleIds`) ?? {})
  const {communityId = '', ownerId = ''} = thread
  const holders = new Set(
    roleIds.flatMap(roleId => readRoleMemberIds(database, communityId, roleId)),
  )
  const storedHolders = database.read<Holders>(listPath(threadId)) ?? {}
  const members = readMembers(database, threadId, thread)
  const added = [...holders].filter(
    userId => !(userId in storedHolders) && !hasBlockBetween(database, ownerId, userId),
  )
  const formerHolders = Object.keys(storedHolders).filter(userId => !holders.has(userId))
  if (added.length === 0 && formerHolders.length === 0) return
  const addedByRole = formerHolders.filter(userId => storedHolders[userId])
  database.write(
    Object.fromEntries([
      ...added.map(userId => [`${listPath(threadId)}/${userId}`, !members[userId]]),
      ...formerHolders.map(userId => [`${listPath(threadId)}/${userId}`, null]),
    ]),
  )
  addToChat(database, threadId, thread, added, {byUserId, joinedAt})
  for (const userId of addedByRole) removeFromChat(database, threadId, thread, userId, byUserId)
}

/**
 * Deletes the entry of a user whom a block removed from the chat: after the block ends, their role adds them
 * again.
 */
export const removeRoleHolder = (database: Database, threadId: string, userId: string) =>
  database.write({[`${listPath(threadId)}/${userId}`]: null})

/** After a block has ended, adds users to the chats of their roles that it had kept them out of. */
export function addUnblockedRoleHolders(database: Database, userIds: readonly string[]) {
  const chats = database.read<Record<string, Thread>>('threads') ?? {}
  for (const [threadId, thread] of Object.entries(chats)) {
    const isTheirs = thread.chatType === 'chatCommunity' && userIds.includes(thread.ownerId ?? '')
    if (isTheirs) updateRoleHolders(database, threadId, thread)
  }
}

/** Whether the user leaves the chat when they lose their last role of it. */
export const isInChatOnlyByRole = (database: Database, threadId: string, userId: string) =>
  database.read(`${listPath(threadId)}/${userId}`) === true

/** The group's topics that the user is not in, although they have a role of the topic. */
export const listChatsLeftByRoleHolder = (database: Database, groupId: string, userId: string) =>
  Object.entries(database.read<Record<string, Holders>>('chatRoleHolders') ?? {}).flatMap(
    ([threadId, holders]) => {
      const thread = userId in holders ? findThread(database, threadId) : null
      if (thread?.communityId !== groupId) return []
      return userId in readMembers(database, threadId, thread) ? [] : threadId
    },
  )

/** Marks the users as added by name: they stay in the chat when they lose its roles. */
export function makePermanentParticipants(
  database: Database,
  threadId: string,
  userIds: readonly string[],
) {
  const storedHolders = database.read<Holders>(listPath(threadId)) ?? {}
  const kept = userIds.filter(userId => storedHolders[userId])
  database.write(Object.fromEntries(kept.map(userId => [`${listPath(threadId)}/${userId}`, false])))
}

/** Updates the chats that a role gives access to, or those of all the group's roles. */
export function updateRoleChats(database: Database, groupId: string, roleId: string | undefined) {
  const chats = database.read<Record<string, Thread>>('threads') ?? {}
  for (const [threadId, thread] of Object.entries(chats)) {
    if (thread.chatType !== 'chatCommunity' || thread.communityId !== groupId) continue
    const roleIds = database.read<object>(`chatMembers/${threadId}/roleIds`) ?? {}
    if (!roleId || roleId in roleIds) updateRoleHolders(database, threadId, thread)
  }
}
