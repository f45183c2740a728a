import {isEqual} from 'es-toolkit/predicate/isEqual'
import type {MessageRecord} from '../chatRecords'
import type {ThreadsState} from './threadsState'

const maxContributors = 3
const heldMessagesLimit = 500
const keptMessages = 100

/** Newest first. Of messages with the same time, the one that came last counts as the newest. */
export const SortThreadMessages = (messages: Record<string, MessageRecord>) =>
  Object.entries(messages)
    .sort(([, one], [, other]) => (one.createdAt ?? 0) - (other.createdAt ?? 0))
    .reverse()

const tombstoneOf = ({createdAt, key, ownerId}: MessageRecord): MessageRecord => ({
  createdAt,
  deleted: true,
  key,
  ownerId,
})

const contributeTo = (
  contributors: Record<string, string[]>,
  threadId: string,
  ownerId: string,
) => {
  const known = contributors[threadId] ?? []
  if (known[0] === ownerId) return
  const others = known.filter(userId => userId !== ownerId)
  contributors[threadId] = [ownerId, ...others].slice(0, maxContributors)
}

/**
 * A message that is stored late gets a late time: what the person has written after it, and what is still
 * on its way, goes on standing below it.
 */
const keepBelow = (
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

/** Answers whether the message is new here. */
export const addMessage = (
  state: ThreadsState,
  threadId: string,
  key: string,
  message: MessageRecord,
  isLocal = false,
): boolean => {
  const messages = (state.FIELD_THREAD_MESSAGES[threadId] ??= {})
  const held = messages[key]
  // The back end's copy may be faster than the answer to the call that sent it.
  if (isLocal && held && !held.isLocal) return false
  const merged: MessageRecord = {...held, ...message, key}
  if (held?.media || message.media) merged.media = {...held?.media, ...message.media}
  if (isLocal) {
    merged.createdAt = Math.max(held?.createdAt ?? 0, message.createdAt ?? 0)
    merged.isLocal = true
  } else delete merged.isLocal
  const isDeleted = merged.deleted || state.deletedMessageIds[threadId]?.[key]
  const next = isDeleted ? tombstoneOf(merged) : merged
  if (!isEqual(held, next)) messages[key] = next
  if (held?.isLocal && !isLocal) keepBelow(messages, held.createdAt ?? 0, message.createdAt ?? 0)

  const {createdAt = 0, ownerId} = message
  const latestTimes = state.threadLoadedMessagesLatestTimestamp
  const latest = latestTimes[threadId] ?? 0
  // What others wrote is read from here on: this device's clock has no say in it.
  if (!isLocal) latestTimes[threadId] = Math.max(latest, createdAt)
  if (ownerId && createdAt >= latest) {
    contributeTo(state.threadMostRecentContributorUserIds, threadId, ownerId)
  }
  return !held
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
  if (Object.keys(messages).length <= heldMessagesLimit) return
  for (const [key, {isLocal}] of SortThreadMessages(messages).slice(keptMessages)) {
    // What was never sent is nowhere else.
    if (!isLocal) delete messages[key]
  }
}

/** The message stays deleted also when it is not held now and comes with an older page. */
export const deleteMessage = (state: ThreadsState, threadId: string, key: string) => {
  const ids = (state.deletedMessageIds[threadId] ??= {})
  ids[key] = true
  const messages = state.FIELD_THREAD_MESSAGES[threadId]
  const held = messages?.[key]
  if (held && !held.deleted) messages[key] = tombstoneOf(held)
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
