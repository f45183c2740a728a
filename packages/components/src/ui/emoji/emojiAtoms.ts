import {atomWithZorviStorage} from '@/model/store/storage/atomWithZorviStorage'
import {DefaultReactions} from './defaultReactions'

/** The emoji as it was chosen, including its skin tone. */
export type KeyboardEmoji = {emoji: string; toneEnabled: boolean}

/** `order` is the position in the recently used list: 0 is the latest. */
type RecentEmoji = KeyboardEmoji & {order?: number}

export const RecentlyUsedEmojiAtom = atomWithZorviStorage<RecentEmoji[]>('RecentlyUsedEmoji', [])

/** The emoji without their skin tones. */
export const DefaultEmojiAtom = atomWithZorviStorage<string[]>('DefaultEmoji', [
  ...DefaultReactions,
])
