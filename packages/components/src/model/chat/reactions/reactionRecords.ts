import type {ReactionTone} from './skinTones'

export const ReactionEntityType = {MESSAGE: 'message'} as const

/**
 * One person's reaction to a message, as it is stored. Older versions wrote a number, of which each
 * person has one a message; newer ones write the symbol and its tone, and one may give several.
 */
export type MessageReaction = {
  createdAt?: number
  /** The message, in the newer form. */
  entityId?: string
  entityType?: string
  /** The message, in the older form. */
  messageId?: string
  /** 0 or an unknown number withdraws the person's reaction. */
  reactionType?: number
  /** without its skin tone */
  symbol?: string
  tone?: ReactionTone
  userId?: string
}

export type ReactionEntry = {
  createdAt?: number
  reactionId: string
  symbol: string
  tone?: ReactionTone
  userId: string
}
