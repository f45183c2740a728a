import {useAtomValue} from 'jotai'
import {resolveTonelessSymbol} from '@/model/chat/reactions/skinTones'
import {RecentlyUsedEmojiAtom} from './emojiAtoms'
import {useDefaultEmoji} from './useDefaultEmoji'

/** The user's recently used emoji, without their quick reactions. */
export const useRecentlyUsedEmoji = (): string[] => {
  const recent = useAtomValue(RecentlyUsedEmojiAtom)
  const [defaultSymbols] = useDefaultEmoji()
  return [...recent]
    .sort((first, second) => (first.order ?? 0) - (second.order ?? 0))
    .map(({emoji}) => emoji)
    .filter(symbol => !defaultSymbols.includes(resolveTonelessSymbol(symbol)))
}
