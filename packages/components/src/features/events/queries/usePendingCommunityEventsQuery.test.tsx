import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {renderHook, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityProfileLoaded} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {HOUR} from '@/model/time/durations'
import {usePendingCommunityEventsQuery} from './usePendingCommunityEventsQuery'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: jest.fn(),
}))

it('omits invitations to events that have ended since, but no drafts', async () => {
  const item = (type: string, timestamp: number) => ({event: {eventId: type, timestamp}, type})
  const [ended, coming] = [Date.now() - 4 * HOUR, Date.now() + HOUR]
  const pendingEvents = [item('draft', ended), item('invite', ended), item('collab', coming)]
  jest.mocked(FirebaseFunctionsCallable).mockResolvedValue({data: {pendingEvents}})
  const client = createQueryClient()
  const store = configureStore({reducer: rootReducer})
  store.dispatch(CommunityProfileLoaded({communityId: 'runners', profile: {}}))
  const wrapper = ({children}: {children: ReactNode}) => (
    <QueryClientProvider client={client}>
      <Provider store={store}>{children}</Provider>
    </QueryClientProvider>
  )
  const query = {communityId: 'runners', enabled: true}
  const {result} = await renderHook(
    () => usePendingCommunityEventsQuery({...query, logger: useLoggingService()}),
    {wrapper},
  )
  await waitFor(() =>
    expect(result.current.data?.map(({type}) => type)).toEqual(['draft', 'collab']),
  )
  client.clear()
})
