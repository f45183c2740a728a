import {createReducer, current, isAnyOf, isDraft, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {isEqual} from 'es-toolkit/predicate/isEqual'
import {resolveTonelessSymbol} from '../../../ui/emoji/skinTones'
import {SigningOutAction} from '../../auth/authActions'
import {UserLeftCommunity} from '../../groups/groupsActions'
import {AppColdStart, AppReset} from '../../store/appActions'
import {type MessageReaction, ReactionEntityType, type ReactionEntry} from './reactionRecords'
import {
  isLegacyReaction,
  noTime,
  resolveReactionEntity,
  resolveReactionsCreatedAtRange,
  resolveReactionSymbol,
  widenRange,
} from './reactionRules'
import {
  ACTION_CLEAR_SYMBOL_FOR_USER,
  ACTION_REACTIONS_REMOVED,
  ACTION_REACTIONS_UPDATED,
  ACTION_STORE_COMMUNITY_PHOTO_REACTIONS,
} from './reactionsActions'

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

/** Answers whether it is held now. */
const addReaction = (thread: ThreadReactions, reactionId: string, record: MessageReaction) => {
  const {entityId, entityType} = resolveReactionEntity(record)
  const {createdAt, tone, userId} = record
  if (!reactionId || !userId || !entityId || entityType !== ReactionEntityType.MESSAGE) {
    return false
  }
  const reactions = (thread[entityId] ??= {})
  if (isLegacyReaction(record)) {
    // Each person has one of these a message, and it stands for all that they gave before.
    for (const [id, held] of Object.entries(reactions)) {
      if (held.userId === userId) delete reactions[id]
    }
  }
  const symbol = resolveReactionSymbol(record)
  if (!symbol) return false
  const entry: ReactionEntry = {createdAt, reactionId, symbol, userId, ...(tone && {tone})}
  if (!isEqual(reactions[reactionId], entry)) reactions[reactionId] = entry
  return true
}

const inTimeOrder = (reactions: Record<string, MessageReaction>) =>
  Object.entries(reactions).sort(
    ([, one], [, other]) => (one.createdAt ?? 0) - (other.createdAt ?? 0),
  )

const countTimes = (state: ReactionsState, threadId: string) => {
  const held = state.FIELD_MESSAGE_TO_REACTIONS[threadId] ?? {}
  // Thousands of them are read in no time, unless each is made a draft first.
  const thread = isDraft(held) ? current(held) : held
  return resolveReactionsCreatedAtRange(
    Object.values(thread).flatMap(reactions => Object.values(reactions)),
  )
}

const setTimes = (state: ReactionsState, threadId: string, [oldest, newest] = noTime) => {
  state.minTimestampPerThread[threadId] = oldest
  state.maxTimestampPerThread[threadId] = newest
}

const dropReactions = (
  state: ReactionsState,
  threadId: string,
  reactions: MessageReactions,
  isDropped: (reaction: ReactionEntry) => boolean,
) => {
  const oldest = state.minTimestampPerThread[threadId]
  const newest = state.maxTimestampPerThread[threadId]
  let wasAtAnEnd = false
  for (const [id, reaction] of Object.entries(reactions)) {
    if (!isDropped(reaction)) continue
    wasAtAnEnd ||= reaction.createdAt === oldest || reaction.createdAt === newest
    delete reactions[id]
  }
  if (wasAtAnEnd) setTimes(state, threadId, countTimes(state, threadId))
}

export const ReactionsReducer = createReducer(initialState, builder =>
  builder
    .addCase(ACTION_REACTIONS_UPDATED, (state, {payload}) => {
      const {isComplete, isLocal, reactions, threadId} = payload
      const threads = state.FIELD_MESSAGE_TO_REACTIONS
      for (const reactionId of Object.keys(reactions)) {
        if (isLocal) state.reactionsBeingSent[reactionId] = true
        else delete state.reactionsBeingSent[reactionId]
      }
      if (isComplete) {
        const held = original(state)?.FIELD_MESSAGE_TO_REACTIONS[threadId] ?? {}
        const thread: ThreadReactions = {}
        for (const [reactionId, record] of inTimeOrder(reactions)) {
          addReaction(thread, reactionId, record)
        }
        for (const [messageId, entries] of Object.entries(held)) {
          for (const [reactionId, entry] of Object.entries(entries)) {
            // Without a time it is never among the answers.
            const isUnheard = state.reactionsBeingSent[reactionId] || !entry.createdAt
            if (isUnheard) (thread[messageId] ??= {})[reactionId] ??= entry
          }
        }
        threads[threadId] = replaceEqualDeep(held, thread)
        setTimes(state, threadId, countTimes(state, threadId))
        return
      }
      const thread = (threads[threadId] ??= {})
      let range = [
        state.minTimestampPerThread[threadId] ?? noTime[0],
        state.maxTimestampPerThread[threadId] ?? noTime[1],
      ] as typeof noTime
      let mayHaveShrunk = false
      for (const [reactionId, record] of inTimeOrder(reactions)) {
        if (addReaction(thread, reactionId, record)) range = widenRange(range, record.createdAt)
        mayHaveShrunk ||= isLegacyReaction(record)
      }
      setTimes(state, threadId, mayHaveShrunk ? countTimes(state, threadId) : range)
    })
    .addCase(ACTION_REACTIONS_REMOVED, (state, {payload: {reactions, threadId}}) => {
      for (const [reactionId, record] of reactions) {
        delete state.reactionsBeingSent[reactionId]
        const {entityId = ''} = resolveReactionEntity(record)
        const held = state.FIELD_MESSAGE_TO_REACTIONS[threadId]?.[entityId]
        if (held?.[reactionId]) {
          dropReactions(state, threadId, held, reaction => reaction.reactionId === reactionId)
        }
      }
    })
    .addCase(ACTION_CLEAR_SYMBOL_FOR_USER, (state, {payload}) => {
      const {entityId, symbol, threadId, userId} = payload
      const held = state.FIELD_MESSAGE_TO_REACTIONS[threadId]?.[entityId]
      if (!held) return
      const toneless = resolveTonelessSymbol(symbol)
      dropReactions(
        state,
        threadId,
        held,
        reaction =>
          reaction.userId === userId && resolveTonelessSymbol(reaction.symbol) === toneless,
      )
    })
    .addCase(ACTION_STORE_COMMUNITY_PHOTO_REACTIONS, (state, {payload}) => {
      const photos = (state.FIELD_COMMUNITY_PHOTO_REACTIONS[payload.communityId] ??= {})
      photos[payload.photoId] = payload.reactions
    })
    .addCase(UserLeftCommunity, (state, {payload}) => {
      delete state.FIELD_COMMUNITY_PHOTO_REACTIONS[payload.communityId]
    })
    .addCase(AppColdStart, state => {
      Object.assign(state, {...initialState, ...original(state), reactionsBeingSent: {}})
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
