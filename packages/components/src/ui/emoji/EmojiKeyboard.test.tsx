import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {createStore, Provider} from 'jotai'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {type KeyboardEmoji, RecentlyUsedEmojiAtom} from './emojiAtoms'
import {EmojiKeyboard} from './EmojiKeyboard'
import {EmojiTableQueryKey, nameEmoji} from './emojiTable'
import {english, japanese} from './emojiTables.built.cjs'

const openKeyboard = async (recent: string[] = []) => {
  const atoms = createStore()
  atoms.set(
    RecentlyUsedEmojiAtom,
    recent.map((emoji, order) => ({emoji, order, toneEnabled: false})),
  )
  const picks: KeyboardEmoji[] = []
  const client = new QueryClient()
  client.setQueryData(EmojiTableQueryKey(false), nameEmoji(english, english))
  client.setQueryData(EmojiTableQueryKey(true), nameEmoji(japanese, english))
  await render(
    <QueryClientProvider client={client}>
      <Provider store={atoms}>
        <EmojiKeyboard defaultTone="brown" onSelect={pick => picks.push(pick)} withRecent />
      </Provider>
    </QueryClientProvider>,
  )
  const keyboard = screen.root
  await fireEvent(keyboard!, 'layout', {nativeEvent: {layout: {width: 360}}})
  return {atoms, picks}
}

const search = (text: string) =>
  fireEvent.changeText(screen.getByPlaceholderText(/Search emoji|絵文字を検索/), text)

afterEach(() => TranslationEngine.changeLanguage('en'))

it.each([
  ['en', 'puppy'],
  ['ja', '犬'],
  ['ja', 'いぬ'],
  ['ja', 'dog'],
])('with language %s, searching for %s finds a dog', async (language, word) => {
  await TranslationEngine.changeLanguage(language)
  await openKeyboard()
  await search(word)
  expect(screen.getByText('🐶')).toBeOnTheScreen()
  expect(screen.queryByText('😀')).toBeNull()
})

it('shows a message when nothing is found', async () => {
  await openKeyboard()
  await search('qqqq')
  expect(screen.getByText('No emoji found')).toBeOnTheScreen()
})

it('starts with the recently used emoji, and stores the latest thirty', async () => {
  const before = [...'😀😃😄😁😆😅🤣😂🙂🙃🫠😉😊😇🥰😍🤩😘😗😚😙🥲😋😛😜🤪😝🤑🤗🤭']
  const {atoms, picks} = await openKeyboard(before)
  expect(screen.getAllByRole('tab')[0]).toHaveAccessibleName('Recently used')

  await search('thumbs up')
  await fireEvent.press(screen.getByText('👍🏾'))
  expect(picks).toEqual([{emoji: '👍🏾', toneEnabled: true}])
  const recent = atoms.get(RecentlyUsedEmojiAtom)
  expect(recent.map(({emoji}) => emoji)).toEqual(['👍🏾', ...before.slice(0, 29)])
  expect(recent.map(({order}) => order)).toEqual([...Array(30).keys()])
})
