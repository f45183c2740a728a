import {useQuery} from '@tanstack/react-query'
import {NormalizeForSearch} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import type {EmojiTable} from './emojiTables.built.cjs'

export type NamedEmoji = {
  emoji: string
  /** Number of its group in the Unicode emoji data. */
  group: number
  name: string
  /** Name and keywords, normalized for search. */
  words: string
}

const rowsOf = ({emoji, groups, words}: EmojiTable) => {
  const lines = words.split('\n')
  return emoji.split(' ').map((one, index) => ({
    emoji: one,
    group: Number(groups[index]),
    words: lines[index]?.split('\t') ?? [],
  }))
}

/** Adds the English keywords, which work in every language. */
export const nameEmoji = (named: EmojiTable, english: EmojiTable): NamedEmoji[] => {
  const englishWords = new Map(rowsOf(english).map(({emoji, words}) => [emoji, words]))
  return rowsOf(named).map(({emoji, group, words}) => ({
    emoji,
    group,
    name: words[0] ?? '',
    words: NormalizeForSearch([emoji, ...words, ...(englishWords.get(emoji) ?? [])].join('\n')),
  }))
}

const loadTable = async (isJapanese: boolean) => {
  const {english, japanese} = await import('./emojiTables.built.cjs')
  return nameEmoji(isJapanese ? japanese : english, english)
}

export const EmojiTableQueryKey = (isJapanese: boolean) => ['emojiTable', isJapanese] as const

/** All emoji with their names in the app's language, loaded when first needed. */
export const useEmojiTable = () => {
  const isJapanese = useTranslation().i18n.language.startsWith('ja')
  return useQuery({
    networkMode: 'always',
    queryFn: () => loadTable(isJapanese),
    queryKey: EmojiTableQueryKey(isJapanese),
    staleTime: Infinity,
  })
}
