/** One character, line or word group for each emoji, in the order in which a picker shows them. */
export type EmojiTable = {
  /** The emoji, with spaces between them. */
  emoji: string
  /** The digit of each one's group. */
  groups: string
  /** A line for each: its name, then what else it is found by, with tabs between them. */
  words: string
}

export const english: EmojiTable
export const japanese: EmojiTable
