import {type MessageReaction, type ReactionEntry, ReactionEntityType} from './reactionRecords'
import {AllReactionTones, applySymbolSkinTone, resolveTonelessSymbol} from './skinTones'

export const REACTION_UNKNOWN = 0
export const REACTION_HEART = 1
export const REACTION_LAUGH = 2
export const REACTION_SURPRISED = 3
export const REACTION_SAD = 4
export const REACTION_ANGRY = 5
export const REACTION_FIRE = 6
export const REACTION_FLEX = 7
export const REACTION_CLAP = 8
export const REACTION_LIKE = 9
export const REACTION_DISLIKE = 10

/** What the numbers of older versions stand for. */
export const REACTIONS_LEGACY: Partial<
  Record<number, {label: string; name: string; order: number}>
> = {
  [REACTION_HEART]: {label: '❤️', name: 'heart', order: 1},
  [REACTION_LAUGH]: {label: '😆', name: 'laugh', order: 2},
  [REACTION_SURPRISED]: {label: '😲', name: 'surprise', order: 3},
  [REACTION_SAD]: {label: '😢', name: 'sad', order: 4},
  [REACTION_ANGRY]: {label: '😠', name: 'angry', order: 5},
  [REACTION_FIRE]: {label: '🔥', name: 'fire', order: 7},
  [REACTION_CLAP]: {label: '🙌', name: 'clap', order: 8},
  [REACTION_LIKE]: {label: '👍', name: 'like', order: 9},
  [REACTION_DISLIKE]: {label: '👎', name: 'dislike', order: 10},
}

type Reaction = MessageReaction | ReactionEntry

const typeOf = (reaction: Reaction) =>
  'reactionType' in reaction ? reaction.reactionType : undefined

export const GetReactionLabel = (reactionType: number) =>
  REACTIONS_LEGACY[reactionType]?.label ?? ''

export const resolveReactionSymbol = (reaction: Reaction) =>
  reaction.symbol ?? (GetReactionLabel(typeOf(reaction) ?? REACTION_UNKNOWN) || undefined)

export const resolveReactionEntity = ({entityId, entityType, messageId}: MessageReaction) =>
  entityId ? {entityId, entityType} : {entityId: messageId, entityType: ReactionEntityType.MESSAGE}

/** In the older form, of which each person has one a message. */
export const isLegacyReaction = ({reactionType, symbol}: MessageReaction) =>
  !symbol && (typeof reactionType === 'number' || reactionType === undefined)

/** Withdraws what the person has given. */
export const isLegacyTombstoneReaction = ({reactionType, symbol}: MessageReaction) =>
  !symbol && !reactionType

export const resolveLegacyReactionType = ({reactionType, symbol}: MessageReaction) => {
  if (typeof reactionType === 'number') return reactionType
  if (!symbol) return undefined
  const toneless = resolveTonelessSymbol(symbol)
  const [type] = Object.entries(REACTIONS_LEGACY).find(([, row]) => row?.label === toneless) ?? []
  return type === undefined ? undefined : Number(type)
}

/** The symbol as it is shown. A tone that this version does not know is left out. */
export const resolveToneAppliedReactionSymbol = (reaction: Reaction) => {
  const symbol = resolveReactionSymbol(reaction)
  const {tone} = reaction
  const isToned = symbol && tone && AllReactionTones.includes(tone)
  return isToned ? applySymbolSkinTone({symbol, tone}) : symbol
}

/** By the symbol without its tone; the group that was begun first comes first. */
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
