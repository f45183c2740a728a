type EmojiTable = readonly {
  annotation: string
  emoji: string
  group: number
  tags?: readonly string[]
  version: number
}[]

declare module 'emoji-picker-element-data/en/emojibase/data.json' {
  const table: EmojiTable
  export default table
}

declare module 'emoji-picker-element-data/ja/emojibase/data.json' {
  const table: EmojiTable
  export default table
}
