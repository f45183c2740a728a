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

/** A copy stored by an older version of the app may lack the times. */
export type ReactionsState = {
  /** By group id and photo id: numbers of the older form, by user id. */
  FIELD_COMMUNITY_PHOTO_REACTIONS: Record<string, Record<string, Record<string, number>>>
  FIELD_MESSAGE_TO_REACTIONS: Record<string, ThreadReactions>
  /** Of the thread's held reactions. */
  maxTimestampPerThread: Record<string, number>
  minTimestampPerThread: Record<string, number>
  /** Given here and not yet heard of from the back end. */
  reactionsBeingSent: Record<string, true>
}

const initialState: ReactionsState = {
  FIELD_COMMUNITY_PHOTO_REACTIONS: {},
  FIELD_MESSAGE_TO_REACTIONS: {},
  maxTimestampPerThread: {},
  minTimestampPerThread: {},
  reactionsBeingSent: {},
}

/** What is held of a conversation, without making a draft of each of its messages. */
const heldOf = (state: ReactionsState, threadId: string): ThreadReactions => {
  const thread = state.FIELD_MESSAGE_TO_REACTIONS[threadId] ?? {}
  return isDraft(thread) ? (original(thread) ?? {}) : thread
}

type EditMessage = (messageId: string) => MessageReactions

/**
 * Changes what is held of a conversation. A busy one has thousands of reactions, through which drafts
 * would walk for each change.
 */
const editThread = (
  state: ReactionsState,
  threadId: string,
  edit: (reactionsTo: EditMessage) => void,
  {startsEmpty = false} = {},
) => {
  const held = heldOf(state, threadId)
  const thread: ThreadReactions = startsEmpty ? {} : {...held}
  const edited = new Set<string>()
  edit(messageId => {
    if (!edited.has(messageId)) thread[messageId] = {...thread[messageId]}
    edited.add(messageId)
    return thread[messageId]
  })
  for (const messageId of edited) {
    thread[messageId] = replaceEqualDeep(held[messageId], thread[messageId])
  }
  state.FIELD_MESSAGE_TO_REACTIONS[threadId] = Object.freeze(thread)
  return thread
}

/** Answers whether it is held now. */
const addReaction = (reactionsTo: EditMessage, reactionId: string, record: MessageReaction) => {
  const {entityId, entityType} = resolveReactionEntity(record)
  const {createdAt, tone, userId} = record
  if (!reactionId || !userId || !entityId || entityType !== ReactionEntityType.MESSAGE) {
    return false
  }
  const reactions = reactionsTo(entityId)
  if (isLegacyReaction(record)) {
    // Each person has one of these a message, and it stands for all that they gave before.
    for (const [id, held] of Object.entries(reactions)) {
      if (held.userId === userId) delete reactions[id]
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

const countTimes = (state: ReactionsState, threadId: string, thread: ThreadReactions) => {
  const entries = Object.values(thread).flatMap(reactions => Object.values(reactions))
  setTimes(state, threadId, resolveReactionsCreatedAtRange(entries))
}

const dropReactions = (
  state: ReactionsState,
  threadId: string,
  messageId: string,
  isDropped: (reaction: ReactionEntry) => boolean,
) => {
  const held = heldOf(state, threadId)[messageId]
  const dropped = Object.values(held ?? {}).filter(isDropped)
  if (dropped.length === 0) return
  const thread = editThread(state, threadId, reactionsTo => {
    for (const {reactionId} of dropped) delete reactionsTo(messageId)[reactionId]
  })
  const ends = [state.minTimestampPerThread[threadId], state.maxTimestampPerThread[threadId]]
  const wasAtAnEnd = dropped.some(({createdAt}) => createdAt && ends.includes(createdAt))
  if (wasAtAnEnd) countTimes(state, threadId, thread)
}

/** What the back end's complete answer can't tell of. */
const keepUnheard = (state: ReactionsState, threadId: string, reactionsTo: EditMessage) => {
  const held = heldOf(state, threadId)
  for (const [messageId, reactions] of Object.entries(held)) {
    for (const [reactionId, reaction] of Object.entries(reactions)) {
      // Without a time it is never among the answers.
      const isUnheard = state.reactionsBeingSent[reactionId] || !reaction.createdAt
      if (isUnheard) reactionsTo(messageId)[reactionId] ??= reaction
    }
  }
}

export const ReactionsReducer = createReducer(initialState, builder =>
  builder
    .addCase(ACTION_REACTIONS_UPDATED, (state, {payload}) => {
      const {isComplete, isLocal, reactions, threadId} = payload
      for (const reactionId of Object.keys(reactions)) {
        if (isLocal) state.reactionsBeingSent[reactionId] = true
        else delete state.reactionsBeingSent[reactionId]
      }
      let range: TimeRange = [
        state.minTimestampPerThread[threadId] ?? noTime[0],
        state.maxTimestampPerThread[threadId] ?? noTime[1],
      ]
      let mayHaveShrunk = isComplete ?? false
      const thread = editThread(
        state,
        threadId,
        reactionsTo => {
          for (const [reactionId, record] of inTimeOrder(reactions)) {
            const isHeld = addReaction(reactionsTo, reactionId, record)
            if (isHeld) range = widenRange(range, record.createdAt)
            mayHaveShrunk ||= isLegacyReaction(record)
          }
          if (isComplete) keepUnheard(state, threadId, reactionsTo)
        },
        {startsEmpty: isComplete},
      )
      if (mayHaveShrunk) countTimes(state, threadId, thread)
      else setTimes(state, threadId, range)
    })
    .addCase(ACTION_REACTIONS_REMOVED, (state, {payload: {reactions, threadId}}) => {
      const messages = new Map<string, Set<string>>()
      for (const [reactionId, record] of reactions) {
        delete state.reactionsBeingSent[reactionId]
        const {entityId = ''} = resolveReactionEntity(record)
        messages.set(entityId, (messages.get(entityId) ?? new Set()).add(reactionId))
      }
      for (const [messageId, ids] of messages) {
        dropReactions(state, threadId, messageId, ({reactionId}) => ids.has(reactionId))
      }
    })
    .addCase(ACTION_CLEAR_SYMBOL_FOR_USER, (state, {payload}) => {
      const {entityId, symbol, threadId, userId} = payload
      const toneless = resolveTonelessSymbol(symbol)
      const isCleared = (reaction: ReactionEntry) =>
        reaction.userId === userId && resolveTonelessSymbol(reaction.symbol) === toneless
      dropReactions(state, threadId, entityId, isCleared)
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
