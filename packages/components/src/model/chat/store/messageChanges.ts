import {isEqual} from 'es-toolkit/predicate/isEqual'
import type {MessageRecord} from '../chatRecords'
import type {ThreadsState} from './threadsState'

const maxContributors = 3
const compactionThreshold = 500
const messagesAfterCompaction = 100

/**
 * Sorts from newest to oldest. For equal timestamps, the message that was added last comes first.
 */
export const SortThreadMessages = (messages: Record<string, MessageRecord>) =>
  Object.entries(messages)
    .sort(([, one], [, other]) => (one.createdAt ?? 0) - (other.createdAt ?? 0))
    .reverse()

const toTombstone = ({createdAt, key, ownerId}: MessageRecord): MessageRecord => ({
  createdAt,
  deleted: true,
  key,
  ownerId,
})

const addContributor = (
  contributors: Record<string, string[]>,
  threadId: string,
  ownerId: string,
) => {
  const previousIds = contributors[threadId] ?? []
  if (previousIds[0] === ownerId) return
  const others = previousIds.filter(userId => userId !== ownerId)
  contributors[threadId] = [ownerId, ...others].slice(0, maxContributors)
}

/**
 * When a message is stored late, its server time may be later than the local times of messages that
 * were written after it. Moves those messages, which aren't stored yet, after it.
 */
const moveLaterMessagesAfter = (
  messages: Record<string, MessageRecord>,
  writtenAt: number,
  storedAt: number,
) => {
  let last = storedAt
  const later = Object.values(messages).filter(
    ({createdAt = 0, isLocal}) => isLocal && createdAt > writtenAt,
  )
  for (const message of later.sort((one, other) => (one.createdAt ?? 0) - (other.createdAt ?? 0))) {
    last = Math.max(message.createdAt ?? 0, last + 1)
    if (message.createdAt !== last) message.createdAt = last
  }
}

/** Returns whether the message is new in the store. */
export const addMessage = (
  state: ThreadsState,
  threadId: string,
  key: string,
  message: MessageRecord,
  isLocal = false,
): boolean => {
  const messages = (state.FIELD_THREAD_MESSAGES[threadId] ??= {})
  const existing = messages[key]
  // The listener may deliver the stored message before the send call returns.
  if (isLocal && existing && !existing.isLocal) return false
  const merged: MessageRecord = {...existing, ...message, key}
  if (existing?.media || message.media) merged.media = {...existing?.media, ...message.media}
  if (isLocal) {
    merged.createdAt = Math.max(existing?.createdAt ?? 0, message.createdAt ?? 0)
    merged.isLocal = true
  } else delete merged.isLocal
  const isDeleted = merged.deleted || state.deletedMessageIds[threadId]?.[key]
  const next = isDeleted ? toTombstone(merged) : merged
  if (!isEqual(existing, next)) messages[key] = next
  if (existing?.isLocal && !isLocal)
    moveLaterMessagesAfter(messages, existing.createdAt ?? 0, message.createdAt ?? 0)

  const {createdAt = 0, ownerId} = message
  const latestTimes = state.threadLoadedMessagesLatestTimestamp
  const latest = latestTimes[threadId] ?? 0
  // The listener later continues from this time, so it must come from the server.
  if (!isLocal) latestTimes[threadId] = Math.max(latest, createdAt)
  if (ownerId && createdAt >= latest) {
    addContributor(state.threadMostRecentContributorUserIds, threadId, ownerId)
  }
  return !existing
}

export const addMessagePage = (
  state: ThreadsState,
  threadId: string,
  page: Record<string, MessageRecord>,
  replacesOlder = false,
) => {
  const ascending = SortThreadMessages(page).reverse()
  const messages = (state.FIELD_THREAD_MESSAGES[threadId] ??= {})
  if (replacesOlder && ascending.length > 0) {
    const start = ascending[0][1].createdAt ?? 0
    for (const [key, {createdAt = 0, isLocal}] of Object.entries(messages)) {
      if (createdAt < start && !isLocal) delete messages[key]
    }
  }
  for (const [key, message] of ascending) addMessage(state, threadId, key, message)
}

export const compactThread = (state: ThreadsState, threadId: string) => {
  const messages = state.FIELD_THREAD_MESSAGES[threadId] ?? {}
  if (Object.keys(messages).length <= compactionThreshold) return
  for (const [key, {isLocal}] of SortThreadMessages(messages).slice(messagesAfterCompaction)) {
    // Unsent messages exist only on this device.
    if (!isLocal) delete messages[key]
  }
}

/** Remembers the id, so that the message is shown as deleted even if it is loaded later. */
export const deleteMessage = (state: ThreadsState, threadId: string, key: string) => {
  const ids = (state.deletedMessageIds[threadId] ??= {})
  ids[key] = true
  const messages = state.FIELD_THREAD_MESSAGES[threadId]
  const existing = messages?.[key]
  if (existing && !existing.deleted) messages[key] = toTombstone(existing)
}

export const removeMedia = (
  state: ThreadsState,
  threadId: string,
  messageId: string,
  assetId: string,
) => {
  const messages = state.FIELD_THREAD_MESSAGES[threadId]
  const media = messages?.[messageId]?.media
  if (!media?.[assetId]) return
  if (Object.keys(media).length === 1) delete messages[messageId]
  else delete media[assetId]
}
