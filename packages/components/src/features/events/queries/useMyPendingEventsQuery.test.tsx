import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {useMyPendingEventsQuery} from './useMyPendingEventsQuery'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: jest.fn(),
}))

it('keeps the previous list during a refetch', async () => {
  const answer = jest.mocked(FirebaseFunctionsCallable)
  const pendingEvents = [{event: {eventId: 'run'}, type: 'invite'}]
  answer.mockResolvedValueOnce({data: {pendingEvents}})
  answer.mockReturnValueOnce(new Promise(() => undefined))
  const client = createQueryClient()
  const store = configureStore({
    reducer: {
      userSettings: (state = {latestPendingEventTimestamp: 1}, {type}) =>
        type === 'invited' ? {latestPendingEventTimestamp: 2} : state,
    },
  })
  const wrapper = ({children}: {children: ReactNode}) => (
    <QueryClientProvider client={client}>
      <Provider store={store}>{children}</Provider>
    </QueryClientProvider>
  )
  const {result} = await renderHook(() => useMyPendingEventsQuery({enabled: true}), {wrapper})
  await act(async () => void store.dispatch({type: 'invited'}))
  expect(answer).toHaveBeenCalledTimes(2)
  expect(result.current).toMatchObject({data: {pendingEvents}, isLoading: false})
  client.clear()
})
