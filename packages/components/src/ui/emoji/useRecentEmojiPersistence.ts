import {useAtom} from 'jotai'
import {useState} from 'react'
import {resolveTonelessSymbol} from '@/model/chat/reactions/skinTones'
import {type KeyboardEmoji, RecentlyUsedEmojiAtom} from './emojiAtoms'

const MOST_RECENT = 30

/** The recently used emoji as of the keyboard's opening, so that none moves while the user taps. */
export const useRecentEmojiPersistence = () => {
  const [recent, setRecent] = useAtom(RecentlyUsedEmojiAtom)
  const [recentAtOpening] = useState(recent)

  const addRecentEmoji = ({emoji, toneEnabled}: KeyboardEmoji) => {
    const symbol = resolveTonelessSymbol(emoji)
    setRecent(before =>
      [{emoji, toneEnabled}, ...before.filter(pick => resolveTonelessSymbol(pick.emoji) !== symbol)]
        .slice(0, MOST_RECENT)
        .map((pick, order) => ({...pick, order})),
    )
  }
  return [recentAtOpening, addRecentEmoji] as const
}
