import type {Database} from '../database/Database.ts'
import {hasBlockBetween} from '../records/blocks.ts'
import {removeFromChat} from './participants.ts'
import {removeRoleHolder} from './roleHolders.ts'
import {isTopic, messagePath, readMembers} from './threads.ts'
import type {Thread} from './threads.ts'

type Said = Record<string, {createdBy?: string; ownerId?: string; userId?: string}>

/** Those who have written, asked, voted or reacted in a conversation. */
export function listSpeakers(database: Database, threadId: string, thread: Thread) {
  const read = (path: string) => database.read<Said>(path) ?? {}
  const polls = read(`polls/byChat/${threadId}`)
  const voters = Object.keys(polls).flatMap(pollId =>
    Object.values(database.read<Record<string, object>>(`pollVotes/${pollId}`) ?? {}).flatMap(
      Object.keys,
    ),
  )
  const said = [read(messagePath(threadId, thread)), read(`reactions/${threadId}`), polls]
  const people = said
    .flatMap(Object.values)
    .map(({createdBy, ownerId, userId: id}: Said[string]) => createdBy ?? ownerId ?? id)
  return new Set([...people, ...voters])
}

/**
 * Takes people out of what somebody has begun with them and nobody has ever answered. Where others talk
 * with each other, it is their conversation by now.
 */
export function endUnanswered(
  database: Database,
  byUserId: string,
  isOver: (userId: string, thread: Thread) => boolean,
) {
  for (const [threadId, thread] of Object.entries(
    database.read<Record<string, Thread>>('threads') ?? {},
  )) {
    if (isTopic(thread)) continue
    const members = Object.keys(readMembers(database, threadId, thread))
    const isBegun =
      thread.ownerId === byUserId ||
      (thread.chatType === 'chatDirect' && members.includes(byUserId))
    const gone = isBegun ? members.filter(id => id !== byUserId && isOver(id, thread)) : []
    if (gone.length === 0) continue
    const speakers = listSpeakers(database, threadId, thread)
    if ([...speakers].some(id => id !== byUserId)) continue
    for (const userId of gone) {
      removeFromChat(database, threadId, thread, userId)
      if (hasBlockBetween(database, byUserId, userId)) removeRoleHolder(database, threadId, userId)
    }
  }
}
