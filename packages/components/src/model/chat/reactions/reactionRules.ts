import {GetReactionLabel, REACTION_UNKNOWN, REACTIONS_LEGACY} from './legacyReactions'
import {type MessageReaction, type ReactionEntry, ReactionEntityType} from './reactionRecords'
import {AllReactionTones, applySymbolSkinTone, resolveTonelessSymbol} from './skinTones'

type Reaction = MessageReaction | ReactionEntry

const typeOf = (reaction: Reaction) =>
  'reactionType' in reaction ? reaction.reactionType : undefined

export const resolveReactionSymbol = (reaction: Reaction) =>
  reaction.symbol ?? (GetReactionLabel(typeOf(reaction) ?? REACTION_UNKNOWN) || undefined)

export const resolveReactionEntity = ({entityId, entityType, messageId}: MessageReaction) =>
  entityId ? {entityId, entityType} : {entityId: messageId, entityType: ReactionEntityType.MESSAGE}

/** Whether the reaction uses the older, numeric format. */
export const isLegacyReaction = ({reactionType, symbol}: MessageReaction) =>
  !symbol && (typeof reactionType === 'number' || reactionType === undefined)

/** Whether a numeric reaction removes the user's reaction. @public */
export const isLegacyTombstoneReaction = ({reactionType, symbol}: MessageReaction) =>
  !symbol && !reactionType

/** @public */
export const resolveLegacyReactionType = ({reactionType, symbol}: MessageReaction) => {
  if (typeof reactionType === 'number') return reactionType
  if (!symbol) return undefined
  const toneless = resolveTonelessSymbol(symbol)
  const [type] = Object.entries(REACTIONS_LEGACY).find(([, row]) => row?.label === toneless) ?? []
  return type === undefined ? undefined : Number(type)
}

/** The symbol with its tone. Ignores tones that this app version doesn't support. */
export const resolveToneAppliedReactionSymbol = (reaction: Reaction) => {
  const symbol = resolveReactionSymbol(reaction)
  const {tone} = reaction
  const isToned = symbol && tone && AllReactionTones.includes(tone)
  return isToned ? applySymbolSkinTone({symbol, tone}) : symbol
}

/**
 * Groups reactions by symbol, ignoring skin tones. The group with the oldest reaction comes first.
 */
export const groupSortedBySymbol = (reactions: readonly ReactionEntry[]) => {
  const groups = new Map<string, ReactionEntry[]>()
  for (const reaction of reactions.toSorted(
    (one, other) => (one.createdAt ?? 0) - (other.createdAt ?? 0),
  )) {
    const symbol = resolveReactionSymbol(reaction)
    if (!symbol) continue
    const toneless = resolveTonelessSymbol(symbol)
    const group = groups.get(toneless)
    if (group) group.push(reaction)
    else groups.set(toneless, [reaction])
  }
  return groups
}

export type TimeRange = [oldest: number, newest: number]
export const noTime: TimeRange = [Number.MAX_SAFE_INTEGER, 0]

export const widenRange = ([oldest, newest]: TimeRange, createdAt?: number): TimeRange =>
  createdAt ? [Math.min(oldest, createdAt), Math.max(newest, createdAt)] : [oldest, newest]

export const resolveReactionsCreatedAtRange = (reactions: readonly {createdAt?: number}[]) =>
  reactions.reduce((range, {createdAt}) => widenRange(range, createdAt), noTime)
