import type {ReactionTone} from './skinTones'

/** What somebody has picked to react with. */
export type ReactionChoice = {
  /** Its place among the quick reactions. */
  index?: number
  /** They have given it already: picked again, it is taken back. */
  isActive?: boolean
  /** without its skin tone */
  symbol: string
  tone?: ReactionTone
  /** The emoji comes in skin tones. */
  toneEnabled?: boolean
}
