import {act, renderHook} from '@testing-library/react-native'
import {useSetAtom} from 'jotai'
import {RecentlyUsedEmojiAtom} from './emojiAtoms'
import {useRecentlyUsedEmoji} from './useRecentlyUsedEmoji'

const pick = (emoji: string, order: number) => ({
  emoji,
  name: emoji,
  order,
  toneEnabled: true,
  v: '1.0',
})

it('lists the latest emoji first, without the quick reactions in any skin tone', async () => {
  const {result} = await renderHook(() => ({
    recent: useRecentlyUsedEmoji(),
    setPicks: useSetAtom(RecentlyUsedEmojiAtom),
  }))
  await act(async () => result.current.setPicks([pick('🎉', 2), pick('👍🏾', 0), pick('🙏🏾', 1)]))
  expect(result.current.recent).toEqual(['🙏🏾', '🎉'])
})
