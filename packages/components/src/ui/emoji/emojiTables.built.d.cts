/** One entry per emoji in each field, in the order of the emoji keyboard. */
export type EmojiTable = {
  /** The emoji, separated by spaces. */
  emoji: string
  /** One digit per emoji: its group. */
  groups: string
  /** One line per emoji: its name, then its keywords, separated by tabs. */
  words: string
}

export const english: EmojiTable
export const japanese: EmojiTable
