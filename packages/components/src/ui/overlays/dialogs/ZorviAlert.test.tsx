import {fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {Portal} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {ZorviAlert} from './ZorviAlert'

const metrics = {
  frame: {height: 844, width: 390, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it('shows each new pair of texts once, even if the words are the same', async () => {
  const onDismiss = jest.fn()
  const alert = (...text: string[]) => (
    <SafeAreaProvider initialMetrics={metrics}>
      <Portal.Host>
        <ZorviAlert onDismiss={onDismiss} text={text} />
      </Portal.Host>
    </SafeAreaProvider>
  )
  await render(alert('Signed out', ''))
  expect(screen.queryByText('Signed out')).toBeNull()

  for (const time of [1, 2]) {
    await screen.rerender(alert('Signed out', 'On another phone'))
    expect(await screen.findByText('On another phone')).toBeOnTheScreen()
    await fireEvent.press(screen.getByText('OK'))
    expect(onDismiss).toHaveBeenCalledTimes(time)
    await waitFor(() => expect(screen.queryByText('On another phone')).toBeNull())
  }
})
