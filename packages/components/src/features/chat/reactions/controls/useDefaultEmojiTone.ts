import {useAtom} from 'jotai'
import type {ReactionTone} from '@/model/chat/reactions/skinTones'
import {atomWithZorviStorage} from '@/model/store/storage/atomWithZorviStorage'

const DefaultEmojiSkinTone = atomWithZorviStorage<ReactionTone | undefined>(
  'DefaultEmojiSkinTone',
  undefined,
)

/** The skin tone of the user's reactions; undefined until they pick one. */
export const useDefaultEmojiTone = () => useAtom(DefaultEmojiSkinTone)
