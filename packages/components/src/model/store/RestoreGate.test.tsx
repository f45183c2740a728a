import {act, render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {RestoreGate} from './RestoreGate'

it('renders nothing before the state is restored, and calls back just before the first render', async () => {
  const order: string[] = []
  const listeners = new Set<() => void>()
  let restored = false
  const persistor = {
    flush: async () => undefined,
    isRestored: () => restored,
    subscribe: (listener: () => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
  const First = () => {
    order.push('rendered')
    return <Text>Hello</Text>
  }
  await render(
    <RestoreGate onBeforeLift={() => order.push('lifted')} persistor={persistor}>
      <First />
    </RestoreGate>,
  )
  expect(order).toEqual([])
  restored = true
  await act(async () => listeners.forEach(listener => listener()))
  expect(screen.getByText('Hello')).toBeTruthy()
  expect(order).toEqual(['lifted', 'rendered'])
})
