import type {ReactionTone} from './skinTones'

/** A reaction that the user has selected. */
export type ReactionChoice = {
  /** Position among the quick reactions. */
  index?: number
  /** The user has already given this reaction; selecting it again removes it. */
  isActive?: boolean
  /** Without skin tone. */
  symbol: string
  tone?: ReactionTone
  /** Whether the emoji supports skin tones. */
  toneEnabled?: boolean
}
