import type {ReactionTone} from './skinTones'

export const ReactionEntityType = {MESSAGE: 'message'} as const

/**
 * A user's reaction to a message, as stored. Older app versions write a number, at most one for
 * each user and message. Newer ones write symbol and tone, and allow several.
 */
export type MessageReaction = {
  createdAt?: number
  /** The message id, in the newer format. */
  entityId?: string
  entityType?: string
  /** The message id, in the older format. */
  messageId?: string
  /** 0 or an unknown number removes the user's reaction. */
  reactionType?: number
  /** Without skin tone. */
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
