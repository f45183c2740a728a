import {atomWithZorviStorage} from '@/model/store/storage/atomWithZorviStorage'
import {DefaultReactions} from './defaultReactions'

/** As it was picked, in its skin tone. */
export type KeyboardEmoji = {emoji: string; toneEnabled: boolean}

/** A pick with its place in the keyboard's list, the latest at 0. */
type RecentEmoji = KeyboardEmoji & {order?: number}

export const RecentlyUsedEmojiAtom = atomWithZorviStorage<RecentEmoji[]>('RecentlyUsedEmoji', [])

/** Symbols without a skin tone. */
export const DefaultEmojiAtom = atomWithZorviStorage<string[]>('DefaultEmoji', [
  ...DefaultReactions,
])
