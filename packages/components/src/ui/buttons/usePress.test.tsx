import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {useState} from 'react'
import {isTyping} from '@/ui/inputs/isTyping'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {useMarkSheetOpen} from '@/ui/overlays/layers/openOverlays'
import {FadingPressable} from './FadingPressable'
import {SimpleIconButton} from './SimpleIconButton'
import {usePress} from './usePress'

jest.mock('@/ui/inputs/isTyping', () => ({isTyping: jest.fn(() => false)}))

const Icon = () => null

/** Each row is removed when it is pressed, and the next one moves up. */
function Rows({onRemoved}: {onRemoved: (name: string) => void}) {
  const [names, setNames] = useState(['Ann', 'Bea', 'Cleo'])
  return names.map(name => (
    <SimpleIconButton
      Icon={Icon}
      accessibilityLabel={name}
      key={name}
      onPress={() => {
        onRemoved(name)
        setNames(names.filter(other => other !== name))
      }}
    />
  ))
}

let tests = 0
beforeEach(() => {
  jest.useFakeTimers()
  // Separates the taps of this test from those of the previous one.
  jest.advanceTimersByTime((tests += 1) * 10_000)
})
afterEach(() => jest.useRealTimers())

it.each([
  ['a double tap', 300, {}, ['Ann']],
  ['a second tap', 600, {}, ['Ann', 'Bea']],
  ['a tap elsewhere', 300, {pageY: 300}, ['Ann', 'Bea']],
  ['a mouse click', 300, {pointerType: 'mouse'}, ['Ann', 'Bea']],
])('%s after %i ms removes the expected rows', async (_, pause, place, expected) => {
  const removed: string[] = []
  await render(<Rows onRemoved={name => removed.push(name)} />)
  const tap = (at: object) =>
    fireEvent.press(screen.getAllByRole('button')[0], {
      nativeEvent: {pageX: 100, pageY: 100, ...at},
    })
  await tap({})
  await act(async () => jest.advanceTimersByTime(pause))
  await tap(place)
  expect(removed).toEqual(expected)
})

it('typing between two taps makes both count', async () => {
  const removed: string[] = []
  await render(
    <>
      <NewZorviTextInput label="Name" />
      <Rows onRemoved={name => removed.push(name)} />
    </>,
  )
  const tap = () =>
    fireEvent.press(screen.getAllByRole('button')[0], {nativeEvent: {pageX: 100, pageY: 100}})
  await tap()
  await fireEvent.changeText(screen.getByLabelText('Name'), 'B')
  await tap()
  expect(removed).toEqual(['Ann', 'Bea'])
})

it.each([
  ['a dialog', 0, 400, 0],
  ['a dialog', 0, 600, 1],
  ['a slow dialog', 900, 1100, 0],
  ['a slow dialog', 900, 1500, 1],
  ['a slow screen', 900, 1100, 0],
  ['a slow screen', 900, 1500, 1],
])(
  '%s that appears under the finger after %i ms and is pressed after %i ms: %i presses count',
  async (...row) => {
    const [kind, delay, wait, expected] = row
    const remove = jest.fn()
    function Menu() {
      const [isOpen, setIsOpen] = useState(false)
      useMarkSheetOpen(isOpen && kind !== 'a slow screen')
      return (
        <SimpleIconButton
          Icon={Icon}
          key={String(isOpen)}
          onPress={isOpen ? remove : () => setTimeout(() => setIsOpen(true), delay)}
        />
      )
    }
    await render(<Menu />)
    const tap = () =>
      fireEvent.press(screen.getByRole('button'), {nativeEvent: {pageX: 100, pageY: 100}})
    await tap()
    await act(async () => jest.advanceTimersByTime(delay))
    await act(async () => jest.advanceTimersByTime(wait - delay))
    await tap()
    expect(remove).toHaveBeenCalledTimes(expected)
  },
)

it('a tap counts in a control that wraps another one', async () => {
  const press = jest.fn()
  function Built() {
    return <FadingPressable onPress={usePress(press)} role="button" />
  }
  await render(<Built />)
  await fireEvent.press(screen.getByRole('button'), {nativeEvent: {pageX: 100, pageY: 100}})
  expect(press).toHaveBeenCalledTimes(1)
})

it('on iOS, each press while a text field has focus acts once, after the correction', async () => {
  jest.mocked(isTyping).mockReturnValue(true)
  const saved: string[] = []
  function Form({hasButtons}: {hasButtons: boolean}) {
    const [text, setText] = useState('')
    return (
      <>
        <NewZorviTextInput label="Name" onChangeText={setText} />
        {hasButtons && <SimpleIconButton Icon={Icon} onPress={() => saved.push(`save ${text}`)} />}
        {hasButtons && <SimpleIconButton Icon={Icon} onPress={() => saved.push(`share ${text}`)} />}
      </>
    )
  }
  const {rerender} = await render(<Form hasButtons />)
  const [save, share] = screen.getAllByRole('button')
  await fireEvent.changeText(screen.getByLabelText('Name'), 'teh')
  await fireEvent.press(save)
  await fireEvent.press(save)
  await fireEvent.press(share)
  await fireEvent.changeText(screen.getByLabelText('Name'), 'the')
  await rerender(<Form hasButtons={false} />)
  expect(saved).toEqual([])
  await act(async () => jest.advanceTimersByTime(50))
  expect(saved).toEqual(['save the', 'share the'])
  jest.mocked(isTyping).mockReturnValue(false)
})
