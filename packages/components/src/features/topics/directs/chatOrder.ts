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

/** At the same timestamp, support chats come first, then group chats. */
const rankByType: Readonly<Record<string, number>> = {
  [THREAD_TYPE_DIRECT]: 2,
  [THREAD_TYPE_GROUP]: 1,
  [THREAD_TYPE_SUPPORT]: 0,
}

type ListEntry = {
  chat: ThreadRecord
  /** An empty chat that the user hasn't opened, except for new contacts. */
  isHidden: boolean
  /** Undefined for conversations that aren't in this list. */
  rank?: number
  thread: ThreadRecord
  threadId: string
  time: number
}

const {CONTACT, INVITE_ACCEPTED} = ChatSubType

/** Adds the name that the list shows. */
const toEntryFields = (thread: ThreadRecord, isStaff: boolean) => {
  const {threadSubType, threadType = ''} = thread
  const isSupport = threadType === THREAD_TYPE_SUPPORT
  const rank = isSupport && isStaff ? undefined : rankByType[threadType]
  if (rank === undefined) return {chat: thread, isHidden: false, rank, thread}
  const isExpected = threadSubType === CONTACT || threadSubType === INVITE_ACCEPTED
  const name = isSupport ? t('topics:support') : thread.name || t('topics:unnamedChat')
  return {chat: {...thread, name}, isHidden: !isSupport && !isExpected, rank, thread}
}

const byTime = (one: ListEntry, other: ListEntry) =>
  other.time - one.time || (one.rank ?? 0) - (other.rank ?? 0)

/**
 * Returns a selector for the user's private chats, the latest first. It runs after every change of the store,
 * possibly with thousands of chats, so it processes only records that have changed.
 */
export const createChatOrder = () => {
  const entries = new Map<string, ListEntry>()
  let inputs: readonly unknown[] = []
  /** Includes hidden entries. */
  let sortedEntries: readonly ListEntry[] = []
  let chats: readonly ThreadRecord[] = []

  /** Returns whether any record was added, removed or changed. */
  const readRecords = (threads: Readonly<Record<string, ThreadRecord>>, isStaff: boolean) => {
    const added: ListEntry[] = []
    const threadIds = Object.keys(threads)
    let hasChanged = false
    for (const threadId of threadIds) {
      const thread = threads[threadId] ?? {}
      const entry = entries.get(threadId)
      if (entry?.thread === thread) continue
      hasChanged = true
      const entryFields = toEntryFields(thread, isStaff)
      const wasListed = entry?.rank !== undefined
      const next = Object.assign(entry ?? {threadId, time: 0}, entryFields)
      entries.set(threadId, next)
      if (!wasListed && next.rank !== undefined) added.push(next)
    }
    const hasLost = entries.size > threadIds.length
    if (hasLost) {
      for (const threadId of entries.keys()) {
        if (!Object.hasOwn(threads, threadId)) entries.delete(threadId)
      }
    }
    if (hasChanged || hasLost) {
      const kept = sortedEntries.filter(
        entry => entry.rank !== undefined && entries.get(entry.threadId) === entry,
      )
      // At the same timestamp, the chat that was added last comes first.
      sortedEntries = [...added.reverse(), ...kept]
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

    const hasStaffChanged = isStaff !== inputs[1]
    if (hasStaffChanged) {
      entries.clear()
      sortedEntries = []
    }
    let hasChanges = (hasStaffChanged || threads !== inputs[0]) && readRecords(threads, isStaff)
    for (const entry of sortedEntries) {
      const {threadId} = entry
      const time = activeAt[threadId] ?? 0
      if (time !== entry.time) {
        entry.time = time
        hasChanges = true
      }
      if (entry.isHidden && (writtenAt[threadId] || readAt[threadId])) {
        entry.isHidden = false
        hasChanges = true
      }
    }
    inputs = next
    if (hasChanges) {
      sortedEntries = sortedEntries.toSorted(byTime)
      chats = sortedEntries.flatMap(({chat, isHidden}) => (isHidden ? [] : chat))
    }
    return chats
  }
}
