import {createReducer, isAnyOf, isDraft, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {SigningOutAction} from '@/model/auth/authActions'
import {GroupLost, UserLeftCommunity} from '@/model/groups/groupsActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {type MessageReaction, ReactionEntityType, type ReactionEntry} from './reactionRecords'
import {
  isLegacyReaction,
  noTime,
  resolveReactionEntity,
  resolveReactionsCreatedAtRange,
  resolveReactionSymbol,
  type TimeRange,
  widenRange,
} from './reactionRules'
import {
  ACTION_CLEAR_SYMBOL_FOR_USER,
  ACTION_REACTIONS_REMOVED,
  ACTION_REACTIONS_UPDATED,
  ACTION_STORE_COMMUNITY_PHOTO_REACTIONS,
} from './reactionsActions'
import {resolveTonelessSymbol} from './skinTones'

type MessageReactions = Record<string, ReactionEntry>
/** By message key. */
type ThreadReactions = Record<string, MessageReactions>

/** State that an earlier app version stored may lack the timestamps. */
export type ReactionsState = {
  /** Numeric types by group id, photo id and user id. */
  FIELD_COMMUNITY_PHOTO_REACTIONS: Record<string, Record<string, Record<string, number>>>
  FIELD_MESSAGE_TO_REACTIONS: Record<string, ThreadReactions>
  /** The time of the thread's newest stored reaction; below, of its oldest. */
  maxTimestampPerThread: Record<string, number>
  minTimestampPerThread: Record<string, number>
  /** Reactions that were added on this device and not yet confirmed by the back end. */
  reactionsBeingSent: Record<string, true>
}

const initialState: ReactionsState = {
  FIELD_COMMUNITY_PHOTO_REACTIONS: {},
  FIELD_MESSAGE_TO_REACTIONS: {},
  maxTimestampPerThread: {},
  minTimestampPerThread: {},
  reactionsBeingSent: {},
}

/**
 * Returns the original object instead of a draft, because Immer is slow for thousands of reactions.
 */
const getThreadReactions = (state: ReactionsState, threadId: string): ThreadReactions => {
  const thread = state.FIELD_MESSAGE_TO_REACTIONS[threadId] ?? {}
  return isDraft(thread) ? (original(thread) ?? {}) : thread
}

type EditMessage = (messageId: string) => MessageReactions

/** Updates a thread's reactions without Immer drafts, which are slow for thousands of reactions. */
const editThread = (
  state: ReactionsState,
  threadId: string,
  edit: (getEditableReactions: EditMessage) => void,
  {startsEmpty = false} = {},
) => {
  const existing = getThreadReactions(state, threadId)
  const thread: ThreadReactions = startsEmpty ? {} : {...existing}
  const edited = new Set<string>()
  edit(messageId => {
    if (!edited.has(messageId)) thread[messageId] = {...thread[messageId]}
    edited.add(messageId)
    return thread[messageId]
  })
  for (const messageId of edited) {
    thread[messageId] = replaceEqualDeep(existing[messageId], thread[messageId])
  }
  state.FIELD_MESSAGE_TO_REACTIONS[threadId] = Object.freeze(thread)
  return thread
}

/** Returns whether the reaction was added. */
const addReaction = (
  getEditableReactions: EditMessage,
  reactionId: string,
  record: MessageReaction,
) => {
  const {entityId, entityType} = resolveReactionEntity(record)
  const {createdAt, tone, userId} = record
  if (!reactionId || !userId || !entityId || entityType !== ReactionEntityType.MESSAGE) {
    return false
  }
  const reactions = getEditableReactions(entityId)
  if (isLegacyReaction(record)) {
    // A numeric reaction replaces all earlier reactions of the user to the message.
    for (const [id, existing] of Object.entries(reactions)) {
      if (existing.userId === userId) delete reactions[id]
    }
  }
  const symbol = resolveReactionSymbol(record)
  if (!symbol) return false
  reactions[reactionId] = {createdAt, reactionId, symbol, userId, ...(tone && {tone})}
  return true
}

const inTimeOrder = (reactions: Record<string, MessageReaction>) =>
  Object.entries(reactions).sort(
    ([, one], [, other]) => (one.createdAt ?? 0) - (other.createdAt ?? 0),
  )

const setTimes = (state: ReactionsState, threadId: string, [oldest, newest]: TimeRange) => {
  state.minTimestampPerThread[threadId] = oldest
  state.maxTimestampPerThread[threadId] = newest
}

const recalculateTimes = (state: ReactionsState, threadId: string, thread: ThreadReactions) => {
  const entries = Object.values(thread).flatMap(reactions => Object.values(reactions))
  setTimes(state, threadId, resolveReactionsCreatedAtRange(entries))
}

const removeReactions = (
  state: ReactionsState,
  threadId: string,
  messageId: string,
  isRemoved: (reaction: ReactionEntry) => boolean,
) => {
  const existing = getThreadReactions(state, threadId)[messageId]
  const removed = Object.values(existing ?? {}).filter(isRemoved)
  if (removed.length === 0) return
  const thread = editThread(state, threadId, getEditableReactions => {
    for (const {reactionId} of removed) delete getEditableReactions(messageId)[reactionId]
  })
  const limits = [state.minTimestampPerThread[threadId], state.maxTimestampPerThread[threadId]]
  const wasOldestOrNewest = removed.some(({createdAt}) => createdAt && limits.includes(createdAt))
  if (wasOldestOrNewest) recalculateTimes(state, threadId, thread)
}

/** Keeps reactions that the back end's response since `start` can't contain. */
const keepOtherReactions = (
  state: ReactionsState,
  threadId: string,
  start: number,
  getEditableReactions: EditMessage,
) => {
  const existing = getThreadReactions(state, threadId)
  for (const [messageId, reactions] of Object.entries(existing)) {
    for (const [reactionId, reaction] of Object.entries(reactions)) {
      // The query is sorted by time, so it leaves out reactions without one.
      const isOther =
        state.reactionsBeingSent[reactionId] || !reaction.createdAt || reaction.createdAt < start
      if (isOther) getEditableReactions(messageId)[reactionId] ??= reaction
    }
  }
}

export const ReactionsReducer = createReducer(initialState, builder =>
  builder
    .addCase(ACTION_REACTIONS_UPDATED, (state, {payload}) => {
      const {completeSince, isLocal, reactions, threadId} = payload
      const isComplete = completeSince !== undefined
      for (const reactionId of Object.keys(reactions)) {
        if (isLocal) state.reactionsBeingSent[reactionId] = true
        else delete state.reactionsBeingSent[reactionId]
      }
      let range: TimeRange = [
        state.minTimestampPerThread[threadId] ?? noTime[0],
        state.maxTimestampPerThread[threadId] ?? noTime[1],
      ]
      let needsRecalculation = isComplete
      const thread = editThread(
        state,
        threadId,
        getEditableReactions => {
          for (const [reactionId, record] of inTimeOrder(reactions)) {
            const isAdded = addReaction(getEditableReactions, reactionId, record)
            if (isAdded) range = widenRange(range, record.createdAt)
            needsRecalculation ||= isLegacyReaction(record)
          }
          if (isComplete) keepOtherReactions(state, threadId, completeSince, getEditableReactions)
        },
        {startsEmpty: isComplete},
      )
      if (needsRecalculation) recalculateTimes(state, threadId, thread)
      // The next listener starts at these times. If a reaction that is added before the first response set them,
      // older ones would never load.
      else if (!isLocal) setTimes(state, threadId, range)
    })
    .addCase(ACTION_REACTIONS_REMOVED, (state, {payload: {reactions, threadId}}) => {
      const messages = new Map<string, Set<string>>()
      for (const [reactionId, record] of reactions) {
        delete state.reactionsBeingSent[reactionId]
        const {entityId = ''} = resolveReactionEntity(record)
        messages.set(entityId, (messages.get(entityId) ?? new Set()).add(reactionId))
      }
      for (const [messageId, ids] of messages) {
        removeReactions(state, threadId, messageId, ({reactionId}) => ids.has(reactionId))
      }
    })
    .addCase(ACTION_CLEAR_SYMBOL_FOR_USER, (state, {payload}) => {
      const {entityId, symbol, threadId, userId} = payload
      const toneless = resolveTonelessSymbol(symbol)
      const isCleared = (reaction: ReactionEntry) =>
        reaction.userId === userId && resolveTonelessSymbol(reaction.symbol) === toneless
      removeReactions(state, threadId, entityId, isCleared)
    })
    .addCase(ACTION_STORE_COMMUNITY_PHOTO_REACTIONS, (state, {payload}) => {
      const photos = (state.FIELD_COMMUNITY_PHOTO_REACTIONS[payload.communityId] ??= {})
      photos[payload.photoId] = payload.reactions
    })
    .addCase(AppColdStart, state => {
      Object.assign(state, {...initialState, ...original(state), reactionsBeingSent: {}})
    })
    .addMatcher(isAnyOf(GroupLost, UserLeftCommunity), (state, {payload}) => {
      delete state.FIELD_COMMUNITY_PHOTO_REACTIONS[payload.communityId]
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
