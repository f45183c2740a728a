import {fireEvent, render, screen} from '@testing-library/react-native'
import {setStringAsync} from 'expo-clipboard'
import {Portal} from 'react-native-paper'
import {startTranslations} from '@/translations/startTranslations'
import {ExpandableText} from './ExpandableText'

jest.mock('expo-clipboard', () => ({setStringAsync: jest.fn(async () => true)}))
jest.mock('./useTextLines', () => jest.requireActual('./useTextLines.native'))

beforeAll(() => startTranslations())

/** Simulates React Native's `onTextLayout`, with twenty characters per line. */
const layOut = async (start: string) => {
  const text = screen.getByText(new RegExp(`^${start}`))
  const lines = String(text.children[0]).match(/.{1,20}/g) ?? []
  await fireEvent(text, 'textLayout', {nativeEvent: {lines: lines.map(line => ({text: line}))}})
  return screen.getByText(new RegExp(`^${start}`))
}

const first = 'We hike every Sunday and meet at the north gate'
const second = 'We read a book every month and talk about it'

it('cuts a long text, expands it, and measures it again when it changes', async () => {
  await render(<ExpandableText numberOfLines={2}>{first}</ExpandableText>)
  expect(await layOut('We hike')).toHaveTextContent('We hike every Sunday an... Read more')

  await fireEvent.press(screen.getByRole('button'))
  expect(await layOut('We hike')).toHaveTextContent(`${first} Read less`)

  await fireEvent.press(screen.getByRole('button'))
  await screen.rerender(<ExpandableText numberOfLines={2}>{second}</ExpandableText>)
  expect(await layOut('We read')).toHaveTextContent('We read a book every mo... Read more')

  await screen.rerender(<ExpandableText numberOfLines={2}>Short</ExpandableText>)
  expect(await layOut('Short')).toHaveTextContent('Short')
})

it('links to the whole address when only its beginning is shown', async () => {
  const start = 'https://example.com/meetings/2026/winter'
  const link = `${start}?code=aB3kLmNo`
  await render(
    <Portal.Host>
      <ExpandableText numberOfLines={2}>{`Join us: ${link}`}</ExpandableText>
    </Portal.Host>,
  )
  const text = screen.getByText(/^Join us/)
  const lines = ['Join us: ', start, '?code=aB3kLmNo']
  await fireEvent(text, 'textLayout', {nativeEvent: {lines: lines.map(line => ({text: line}))}})
  expect(text).toHaveTextContent('Join us: https://example.com/mee... Read more')
  await fireEvent(screen.getByRole('link'), 'longPress')
  expect(setStringAsync).toHaveBeenCalledWith(link)
})
