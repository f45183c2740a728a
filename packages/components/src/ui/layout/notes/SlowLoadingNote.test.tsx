/*
 * Checks that a retry replaces a request that hangs, and doesn't just wait for it.
 */
import {QueryClientProvider, useQuery} from '@tanstack/react-query'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {SlowLoadingNote} from './SlowLoadingNote'

// The listener is never called, so `useIsConnected` stays true. `refresh` has to return a promise,
// because the note calls `catch` on it.
jest.mock('@react-native-community/netinfo', () => ({
  addEventListener: () => () => undefined,
  refresh: async () => undefined,
}))

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('requests the data again while the first request hangs', async () => {
  const queryFn = jest.fn(async () => 'Saturday run')
  // Only the first request never settles; the second returns the data.
  queryFn.mockReturnValueOnce(new Promise(() => undefined))
  function Page() {
    const {data} = useQuery({gcTime: Infinity, queryFn, queryKey: ['page']})
    return data ? <Text>{data}</Text> : <SlowLoadingNote />
  }
  await render(
    <QueryClientProvider client={createQueryClient()}>
      <Page />
    </QueryClientProvider>,
  )
  // The timeout has to exceed the 4000 ms before the note appears.
  await fireEvent.press(await screen.findByText('Try again', {}, {timeout: 5000}))
  expect(await screen.findByText('Saturday run')).toBeTruthy()
})
