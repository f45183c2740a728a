import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {NewZorviButton} from './NewZorviButton'

describe('repeated presses', () => {
  beforeEach(() => jest.useFakeTimers())
  afterEach(() => jest.useRealTimers())

  it.each([
    ['a double tap triggers one action', [0, 300], [0]],
    [
      'steady tapping triggers an action every two seconds',
      [0, 500, 1000, 1500, 2000, 2500, 3000, 3500, 4000],
      [0, 2000, 4000],
    ],
    [
      'a press two seconds after the last action triggers another one',
      [0, 900, 1800, 2100],
      [0, 2100],
    ],
  ])('%s', async (_, presses, expected) => {
    const calls: number[] = []
    let now = 0
    await render(<NewZorviButton label="Join" onPress={() => calls.push(now)} />)
    for (const at of presses) {
      await act(async () => jest.advanceTimersByTime(at - now))
      now = at
      await fireEvent.press(screen.getByRole('button'))
    }
    expect(calls).toEqual(expected)
  })
})

it('shows a spinner instead of its label and ignores presses while busy', async () => {
  const onPress = jest.fn()
  await render(<NewZorviButton busy label="Join" onPress={onPress} />)
  await fireEvent.press(screen.getByRole('button'))
  expect(onPress).not.toHaveBeenCalled()
  expect(screen.queryByText('Join')).toBeNull()
  expect(screen.getByRole('button')).toBeBusy()
})
