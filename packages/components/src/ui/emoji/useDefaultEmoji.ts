import {useAtom} from 'jotai'
import {applySymbolSkinTone, type ReactionTone} from '@/model/chat/reactions/skinTones'
import {DefaultEmojiAtom} from './emojiAtoms'

/** The user's quick reactions in their skin tone, and a setter for the list without tones. */
export const useDefaultEmoji = ({defaultSkinTone}: {defaultSkinTone?: ReactionTone} = {}) => {
  const [symbols, setSymbols] = useAtom(DefaultEmojiAtom)
  const tone = defaultSkinTone ?? 'none'
  return [symbols.map(symbol => applySymbolSkinTone({symbol, tone})), setSymbols] as const
}
