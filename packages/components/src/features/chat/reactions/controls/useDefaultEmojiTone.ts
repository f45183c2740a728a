import {useAtom} from 'jotai'
import type {ReactionTone} from '../../../../ui/emoji/skinTones'
import {atomWithZorviStorage} from '../../../../model/store/atomWithZorviStorage'

const DefaultEmojiSkinTone = atomWithZorviStorage<ReactionTone | undefined>(
  'DefaultEmojiSkinTone',
  undefined,
)

/** The skin tone in which the person reacts, once they have picked one. */
export const useDefaultEmojiTone = () => useAtom(DefaultEmojiSkinTone)
