import type {ThreadRecord} from '@/model/chat/chatRecords'
import {
  AllThreadLastActivityTimestampsSelector,
  AllThreadLastReadTimestampsSelector,
  AllThreadLastUserMessageTimestampsSelector,
  AllThreadsSelector,
  type ThreadsRootState,
} from '@/model/chat/threadsSelectors'
import {
  ChatSubType,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_GROUP,
  THREAD_TYPE_SUPPORT,
} from '@/model/chat/threadTypes'
import {t} from '@/translations/translate'

/** Of chats with the same time the support's come first, then groups. */
const rankOfType: Readonly<Record<string, number>> = {
  [THREAD_TYPE_DIRECT]: 2,
  [THREAD_TYPE_GROUP]: 1,
  [THREAD_TYPE_SUPPORT]: 0,
}

type Place = {chat: ThreadRecord; rank: number; threadId: string; time: number}

const byTime = (one: Place, other: Place) => other.time - one.time || one.rank - other.rank

/**
 * Puts the person's chats outside of groups in order, the latest first. It is asked at every change of
 * the store, and somebody may have thousands: what hasn't changed is taken from its last answer.
 */
export const createChatOrder = () => {
  /** Under the name that the list shows; the same object for as long as the chat's record is. */
  const named = new WeakMap<ThreadRecord, ThreadRecord>()
  const withName = (thread: ThreadRecord) => {
    const known = named.get(thread)
    if (known) return known
    const isSupport = thread.threadType === THREAD_TYPE_SUPPORT
    const name = isSupport ? t('topics:support') : thread.name || t('topics:unnamedChat')
    const chat = {...thread, name}
    named.set(thread, chat)
    return chat
  }

  let inputs: readonly unknown[] = []
  /** Chats in which nobody has written or looked, until somebody does. */
  let silent: readonly Place[] = []
  let shown: readonly Place[] = []
  let chats: readonly ThreadRecord[] = []

  return (state: ThreadsRootState, isStaff: boolean) => {
    const threads = AllThreadsSelector(state)
    const activeAt = AllThreadLastActivityTimestampsSelector(state)
    const readAt = AllThreadLastReadTimestampsSelector(state)
    const writtenAt = AllThreadLastUserMessageTimestampsSelector(state)
    const next = [threads, isStaff, activeAt, readAt, writtenAt]
    if (next.every((input, index) => input === inputs[index])) return chats

    const isSilent = ({chat: {threadSubType, threadType}, threadId}: Place) =>
      threadType !== THREAD_TYPE_SUPPORT &&
      threadSubType !== ChatSubType.CONTACT &&
      threadSubType !== ChatSubType.INVITE_ACCEPTED &&
      !writtenAt[threadId] &&
      !readAt[threadId]
    let isMoved = false
    const setApart = (places: readonly Place[], others: readonly Place[]) => {
      const written = places.filter(place => !isSilent(place))
      if (written.length === 0 && places === silent) return
      silent = places.filter(isSilent)
      shown = [...written, ...others]
      isMoved = true
    }
    if (threads === inputs[0] && isStaff === inputs[1]) setApart(silent, shown)
    else {
      // Of two with the same time the later one stands above.
      const newestFirst = Object.entries(threads).toReversed()
      const places = newestFirst.flatMap(([threadId, thread]) => {
        const rank = rankOfType[thread.threadType ?? '']
        if (rank === undefined || (rank === 0 && isStaff)) return []
        return {chat: withName(thread), rank, threadId, time: 0}
      })
      setApart(places, [])
    }
    for (const place of shown) {
      const time = activeAt[place.threadId] ?? 0
      isMoved ||= time !== place.time
      place.time = time
    }
    inputs = next
    if (isMoved) {
      shown = shown.toSorted(byTime)
      chats = shown.map(({chat}) => chat)
    }
    return chats
  }
}
