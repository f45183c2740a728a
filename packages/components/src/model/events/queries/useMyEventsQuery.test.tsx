import {configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {MyEventsQueryKey, useMyEventsQuery} from './useMyEventsQuery'

it('fetches the events again after the first invitation, but not when the settings load', async () => {
  const store = configureStore({reducer: rootReducer})
  const client = new QueryClient()
  const key = MyEventsQueryKey('upcoming')
  client.setQueryData(key, {myEvents: []})
  const wrapper = ({children}: {children: ReactNode}) => (
    <Provider store={store}>
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    </Provider>
  )
  await renderHook(() => useMyEventsQuery(''), {wrapper})
  const isOutdatedAfter = async (settings: object) => {
    await act(async () => store.dispatch(UserSettingsChanged(settings)))
    return client.getQueryState(key)?.isInvalidated
  }
  expect(await isOutdatedAfter({})).toBe(false)
  expect(await isOutdatedAfter({latestPendingEventTimestamp: 1})).toBe(true)
  client.clear()
})
