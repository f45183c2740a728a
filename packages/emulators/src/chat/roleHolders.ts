import type {Database} from '../database/Database.ts'
import {hasBlockBetween} from '../records/blocks.ts'
import {readRoleMemberIds} from '../records/membership.ts'
import {addToChat, removeFromChat} from './participants.ts'
import {findThread, readMembers} from './threads.ts'
import type {Thread} from './threads.ts'

/** By person: whether a role alone has brought them into the chat. */
type Holders = Record<string, boolean>

const listPath = (threadId: string) => `chatRoleHolders/${threadId}`

/**
 * Whoever gets a role of the chat comes in; whoever loses their last one goes, unless somebody has
 * picked them by name. Those who left by themselves are not brought back.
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
  const known = database.read<Holders>(listPath(threadId)) ?? {}
  const members = readMembers(database, threadId, thread)
  const added = [...holders].filter(
    userId => !(userId in known) && !hasBlockBetween(database, ownerId, userId),
  )
  const gone = Object.keys(known).filter(userId => !holders.has(userId))
  if (added.length === 0 && gone.length === 0) return
  const comeByRole = gone.filter(userId => known[userId])
  database.write(
    Object.fromEntries([
      ...added.map(userId => [`${listPath(threadId)}/${userId}`, !members[userId]]),
      ...gone.map(userId => [`${listPath(threadId)}/${userId}`, null]),
    ]),
  )
  addToChat(database, threadId, thread, added, {byUserId, joinedAt})
  for (const userId of comeByRole) removeFromChat(database, threadId, thread, userId, byUserId)
}

/** Whom a block has taken out hasn't left by themselves: their role brings them back when it is over. */
export const removeRoleHolder = (database: Database, threadId: string, userId: string) =>
  database.write({[`${listPath(threadId)}/${userId}`]: null})

/** Whom a block kept out of a chat that their role brings comes in when it is over. */
export function addUnblockedRoleHolders(database: Database, userIds: readonly string[]) {
  const chats = database.read<Record<string, Thread>>('threads') ?? {}
  for (const [threadId, thread] of Object.entries(chats)) {
    const isTheirs = thread.chatType === 'chatCommunity' && userIds.includes(thread.ownerId ?? '')
    if (isTheirs) updateRoleHolders(database, threadId, thread)
  }
}

/** Whether the user leaves the chat when they lose their last role of it. */
export const isRoleTheOnlyReason = (database: Database, threadId: string, userId: string) =>
  database.read(`${listPath(threadId)}/${userId}`) === true

/** The group's topics that the user is not in, although they have a role of the topic. */
export const listLeftByHolder = (database: Database, groupId: string, userId: string) =>
  Object.entries(database.read<Record<string, Holders>>('chatRoleHolders') ?? {}).flatMap(
    ([threadId, holders]) => {
      const thread = userId in holders ? findThread(database, threadId) : null
      if (thread?.communityId !== groupId) return []
      return userId in readMembers(database, threadId, thread) ? [] : threadId
    },
  )

/** From now on these people stay, whatever becomes of their roles. */
export function makePermanentParticipants(
  database: Database,
  threadId: string,
  userIds: readonly string[],
) {
  const known = database.read<Holders>(listPath(threadId)) ?? {}
  const kept = userIds.filter(userId => known[userId])
  database.write(Object.fromEntries(kept.map(userId => [`${listPath(threadId)}/${userId}`, false])))
}

/** A role of the group has other holders now. */
export function updateRoleChats(database: Database, groupId: string, roleId: string | undefined) {
  const chats = database.read<Record<string, Thread>>('threads') ?? {}
  for (const [threadId, thread] of Object.entries(chats)) {
    if (thread.chatType !== 'chatCommunity' || thread.communityId !== groupId) continue
    const roleIds = database.read<object>(`chatMembers/${threadId}/roleIds`) ?? {}
    if (!roleId || roleId in roleIds) updateRoleHolders(database, threadId, thread)
  }
}
