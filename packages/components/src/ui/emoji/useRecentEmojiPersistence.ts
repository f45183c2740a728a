import {useSetAtom} from 'jotai'
import {useRecentPicksPersistence} from 'rn-emoji-keyboard'
import {getItem} from '../../features/store/atomWithZorviStorage'
import {type KeyboardEmoji, RecentlyUsedEmojiAtom, RecentlyUsedEmojiKey} from './emojiAtoms'

const MOST_RECENT = 30

const readRecentEmoji = async (): Promise<KeyboardEmoji[]> => {
  try {
    const recent: unknown = JSON.parse(getItem(RecentlyUsedEmojiKey) ?? '[]')
    return Array.isArray(recent) ? recent : []
  } catch {
    return []
  }
}

/**
 * Gives the emoji keyboard the picks kept so far and keeps its new ones. Runs with the keyboard
 * itself: no start of the app waits for its tables, and a keyboard without this keeps nothing.
 */
export const useRecentEmojiPersistence = () => {
  const setRecent = useSetAtom(RecentlyUsedEmojiAtom)
  useRecentPicksPersistence({
    initialization: readRecentEmoji,
    onStateChange: recent =>
      setRecent(recent.slice(0, MOST_RECENT).map((emoji, order) => ({...emoji, order}))),
  })
}
