import type {Database} from '../database/Database.ts'
import {hasBlockBetween} from '../records/blocks.ts'
import {removeFromChat} from './participants.ts'
import {removeRoleHolder} from './roleHolders.ts'
import {isTopic, messagePath, readMembers} from './threads.ts'
import type {Thread} from './threads.ts'

type Contributions = Record<string, {createdBy?: string; ownerId?: string; userId?: string}>

/** Lists the users who have sent a message, reacted, created a poll or voted in a conversation. */
export function listActiveParticipants(database: Database, threadId: string, thread: Thread) {
  const read = (path: string) => database.read<Contributions>(path) ?? {}
  const polls = read(`polls/byChat/${threadId}`)
  const voters = Object.keys(polls).flatMap(pollId =>
    Object.values(database.read<Record<string, object>>(`pollVotes/${pollId}`) ?? {}).flatMap(
      Object.keys,
    ),
  )
  const contributions = [read(messagePath(threadId, thread)), read(`reactions/${threadId}`), polls]
  const userIds = contributions
    .flatMap(Object.values)
    .map(({createdBy, ownerId, userId: id}: Contributions[string]) => createdBy ?? ownerId ?? id)
  return new Set([...userIds, ...voters])
}

/**
 * Closes the unanswered chats of a user who was blocked or banned: removes the members for whom `isSelected`
 * returns true from chats that the user started, if nobody else has ever been active there.
 */
export function removeFromUnansweredChats(
  database: Database,
  byUserId: string,
  isSelected: (userId: string, thread: Thread) => boolean,
) {
  for (const [threadId, thread] of Object.entries(
    database.read<Record<string, Thread>>('threads') ?? {},
  )) {
    if (isTopic(thread)) continue
    const members = Object.keys(readMembers(database, threadId, thread))
    const isStartedByUser =
      thread.ownerId === byUserId ||
      (thread.chatType === 'chatDirect' && members.includes(byUserId))
    const removedIds = isStartedByUser
      ? members.filter(id => id !== byUserId && isSelected(id, thread))
      : []
    if (removedIds.length === 0) continue
    const activeIds = listActiveParticipants(database, threadId, thread)
    if ([...activeIds].some(id => id !== byUserId)) continue
    for (const userId of removedIds) {
      removeFromChat(database, threadId, thread, userId)
      // Lets a role of the chat add the member again after the block has ended.
      if (hasBlockBetween(database, byUserId, userId)) removeRoleHolder(database, threadId, userId)
    }
  }
}
