import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {ZorviCard} from './ZorviCard'

it('responds immediately, then ignores presses for two seconds', async () => {
  jest.useFakeTimers()
  const runs: number[] = []
  let now = 0
  await render(<ZorviCard onPress={() => runs.push(now)} testID="card" />)
  for (const at of [0, 300, 1900, 2100, 4000, 4100]) {
    await act(async () => jest.advanceTimersByTime(at - now))
    now = at
    await fireEvent.press(screen.getByTestId('card'))
  }
  jest.useRealTimers()
  expect(runs).toEqual([0, 2100, 4100])
})

it('has no button role without `onPress`', async () => {
  await render(
    <ZorviCard>
      <Text>Bring water</Text>
    </ZorviCard>,
  )
  expect(screen.queryByRole('button')).toBeNull()
})
