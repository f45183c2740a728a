import {act, render} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {AuthenticationWindow} from './AuthenticationWindow'
import {readIntent} from './paymentService'

jest.mock('./paymentService', () => ({
  ...jest.requireActual<object>('./paymentService'),
  readIntent: jest.fn(),
}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it.each([
  ['succeeded', {}],
  ['canceled', {error: expect.objectContaining({code: 'Failed'})}],
  ['requires_payment_method', {error: expect.objectContaining({code: 'Failed'})}],
])('reports the result of a payment with the status "%s"', async (status, result) => {
  jest.mocked(readIntent).mockResolvedValue({client_secret: 's', status})
  const finish = jest.fn()
  await render(
    <SafeAreaProvider initialMetrics={metrics}>
      <PaperProvider>
        <AuthenticationWindow clientSecret="s" finish={finish} pageUrl="" />
      </PaperProvider>
    </SafeAreaProvider>,
  )
  await act(() => jest.advanceTimersByTimeAsync(600))
  expect(finish).toHaveBeenCalledWith(result)
})
