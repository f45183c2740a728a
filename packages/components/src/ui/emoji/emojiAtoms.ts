import type {EmojisByCategory} from 'rn-emoji-keyboard'
import {atomWithZorviStorage} from '../../features/store/atomWithZorviStorage'
import {DefaultReactions} from './defaultReactions'

export type KeyboardEmoji = EmojisByCategory['data'][number]

/** A pick with its place in the keyboard's list, the latest at 0. */
export type RecentEmoji = KeyboardEmoji & {order?: number}

export const RecentlyUsedEmojiKey = 'RecentlyUsedEmoji'

export const RecentlyUsedEmojiAtom = atomWithZorviStorage<RecentEmoji[]>(RecentlyUsedEmojiKey, [])

/** Symbols without a skin tone. */
export const DefaultEmojiAtom = atomWithZorviStorage<string[]>('DefaultEmoji', [
  ...DefaultReactions,
])
