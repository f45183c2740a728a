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

type Place = {
  chat: ThreadRecord
  /** Nobody has written or looked, and nobody expects the chat. */
  isSilent: boolean
  /** None for conversations that belong elsewhere. */
  rank?: number
  thread: ThreadRecord
  threadId: string
  time: number
}

const {CONTACT, INVITE_ACCEPTED} = ChatSubType

/** Under the name that the list shows. */
const describe = (thread: ThreadRecord, isStaff: boolean) => {
  const {threadSubType, threadType = ''} = thread
  const isSupport = threadType === THREAD_TYPE_SUPPORT
  const rank = isSupport && isStaff ? undefined : rankOfType[threadType]
  if (rank === undefined) return {chat: thread, isSilent: false, rank, thread}
  const isExpected = threadSubType === CONTACT || threadSubType === INVITE_ACCEPTED
  const name = isSupport ? t('topics:support') : thread.name || t('topics:unnamedChat')
  return {chat: {...thread, name}, isSilent: !isSupport && !isExpected, rank, thread}
}

const byTime = (one: Place, other: Place) =>
  other.time - one.time || (one.rank ?? 0) - (other.rank ?? 0)

/**
 * Puts the person's chats outside of groups in order, the latest first. It is asked at every change of
 * the store, and somebody may have thousands: only records that have changed are read again.
 */
export const createChatOrder = () => {
  const places = new Map<string, Place>()
  let inputs: readonly unknown[] = []
  /** In their order, the silent ones among them. */
  let listed: readonly Place[] = []
  let chats: readonly ThreadRecord[] = []

  /** Answers whether any record came, went or changed. */
  const readRecords = (threads: Readonly<Record<string, ThreadRecord>>, isStaff: boolean) => {
    const added: Place[] = []
    const threadIds = Object.keys(threads)
    let hasChanged = false
    for (const threadId of threadIds) {
      const thread = threads[threadId] ?? {}
      const place = places.get(threadId)
      if (place?.thread === thread) continue
      hasChanged = true
      const described = describe(thread, isStaff)
      const wasListed = place?.rank !== undefined
      const next = Object.assign(place ?? {threadId, time: 0}, described)
      places.set(threadId, next)
      if (!wasListed && next.rank !== undefined) added.push(next)
    }
    const hasLost = places.size > threadIds.length
    if (hasLost) {
      for (const threadId of places.keys()) {
        if (!Object.hasOwn(threads, threadId)) places.delete(threadId)
      }
    }
    if (hasChanged || hasLost) {
      const kept = listed.filter(
        place => place.rank !== undefined && places.get(place.threadId) === place,
      )
      // Of two with the same time the later one stands above.
      listed = [...added.reverse(), ...kept]
    }
    return hasChanged || hasLost
  }

  return (state: ThreadsRootState, isStaff: boolean) => {
    const threads = AllThreadsSelector(state)
    const activeAt = AllThreadLastActivityTimestampsSelector(state)
    const readAt = AllThreadLastReadTimestampsSelector(state)
    const writtenAt = AllThreadLastUserMessageTimestampsSelector(state)
    const next = [threads, isStaff, activeAt, readAt, writtenAt]
    if (next.every((input, index) => input === inputs[index])) return chats

    const isOtherReader = isStaff !== inputs[1]
    if (isOtherReader) {
      places.clear()
      listed = []
    }
    let isMoved = (isOtherReader || threads !== inputs[0]) && readRecords(threads, isStaff)
    for (const place of listed) {
      const {threadId} = place
      const time = activeAt[threadId] ?? 0
      if (time !== place.time) {
        place.time = time
        isMoved = true
      }
      if (place.isSilent && (writtenAt[threadId] || readAt[threadId])) {
        place.isSilent = false
        isMoved = true
      }
    }
    inputs = next
    if (isMoved) {
      listed = listed.toSorted(byTime)
      chats = listed.flatMap(({chat, isSilent}) => (isSilent ? [] : chat))
    }
    return chats
  }
}
