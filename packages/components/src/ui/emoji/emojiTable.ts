import {useQuery} from '@tanstack/react-query'
import {NormalizeForSearch} from '../../features/store/textHelpers'
import {useTranslation} from '../translations/useTranslation'

export type NamedEmoji = {
  emoji: string
  /** The standard's number for the group it belongs to. */
  group: number
  name: string
  /** All that it is found by, in the form in which a search compares texts. */
  words: string
}

/** Older phones draw an empty box for what came later. */
const NEWEST = 14

/** Whoever types Japanese writes a word in either of two scripts. */
const inOneScript = (text: string) =>
  text.replace(/[ァ-ヶ]/g, letter => String.fromCharCode(letter.charCodeAt(0) - 0x60))

export const emojiSearchText = (text: string) => inOneScript(NormalizeForSearch(text))

/** Some are listed with a mark that asks for colours, though they have them anyway: phones omit it. */
const withoutNeedlessMarks = (emoji: string) =>
  emoji.replace(/(\p{Emoji_Presentation})\uFE0F/gu, '$1')

/** English words find an emoji in every language. */
export const nameEmoji = (named: EmojiTable, english: EmojiTable): NamedEmoji[] => {
  const englishWords = new Map(
    english.map(({annotation, emoji, tags = []}) => [emoji, [annotation, ...tags]]),
  )
  return named
    .filter(({version}) => version <= NEWEST)
    .map(({annotation, emoji, group, tags = []}) => ({
      emoji: withoutNeedlessMarks(emoji),
      group,
      name: annotation,
      words: emojiSearchText(
        [emoji, annotation, ...tags, ...(englishWords.get(emoji) ?? [])].join('\n'),
      ),
    }))
}

const loadTable = async (isJapanese: boolean) => {
  const english = (await import('emoji-picker-element-data/en/emojibase/data.json')).default
  if (!isJapanese) return nameEmoji(english, english)
  const japanese = (await import('emoji-picker-element-data/ja/emojibase/data.json')).default
  return nameEmoji(japanese, english)
}

export const EmojiTableQueryKey = (isJapanese: boolean) => ['emojiTable', isJapanese] as const

/** All emoji with their names in the app's language; a browser fetches them when first asked. */
export const useEmojiTable = () => {
  const isJapanese = useTranslation().i18n.language.startsWith('ja')
  return useQuery({
    networkMode: 'always',
    queryFn: () => loadTable(isJapanese),
    queryKey: EmojiTableQueryKey(isJapanese),
    staleTime: Infinity,
  })
}
