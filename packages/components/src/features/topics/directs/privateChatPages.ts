import type {ChatCursor} from '@/model/chat/ChatFirebase'
import type {ThreadRecord, UserChatState} from '@/model/chat/chatRecords'

export const batchSize = 50

type ChatStates = Readonly<Record<string, UserChatState>>

/**
 * The next page starts after the least active chat of this one. Chats with the same or no timestamp are
 * sorted by id.
 */
export const nextCursor = (chats: ChatStates): ChatCursor | undefined => {
  const entries = Object.entries(chats)
  if (entries.length < batchSize) return undefined
  const [[threadId, {lastActivityTimestamp = null}] = ['', {}]] = entries.toSorted(
    ([oneId, one], [otherId, other]) =>
      (one.lastActivityTimestamp ?? -1) - (other.lastActivityTimestamp ?? -1) ||
      (oneId < otherId ? -1 : 1),
  )
  return {lastActivityTimestamp, threadId}
}

type StoredChats = {
  /** By thread id. */
  activeAt: Readonly<Record<string, number>>
  threads: Readonly<Record<string, ThreadRecord>>
}

/** Finds stored chats that should have been in the page but weren't. The user may have left them. */
export const findMissing = (
  chats: ChatStates,
  {activeAt, threads}: StoredChats,
  {cursor, threadType}: {cursor?: ChatCursor; threadType: string},
) => {
  const newest = cursor ? (cursor.lastActivityTimestamp ?? -1) : Infinity
  const end = nextCursor(chats)
  const oldest = end ? (end.lastActivityTimestamp ?? -1) : -Infinity
  return Object.keys(threads).filter(threadId => {
    const time = activeAt[threadId] ?? 0
    const isOfPage = time < newest && time > oldest
    return threads[threadId]?.threadType === threadType && isOfPage && !chats[threadId]
  })
}
