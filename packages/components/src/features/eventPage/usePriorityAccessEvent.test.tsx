import {QueryClientProvider} from '@tanstack/react-query'
import {renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {configureStore} from '@reduxjs/toolkit'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {rootReducer} from '@/model/root/rootReducer'
import {DAY, HOUR} from '@/model/time/durations'
import {usePriorityAccessEvent} from './usePriorityAccessEvent'

it.each([
  ['announces when registration opens to all members', 7 * DAY, 'Registration opens in 7 days'],
  ['doesn’t if the event is over by then', 7 * DAY - 4 * HOUR, 'Priority access required'],
])('%s', async (_, startsIn, label) => {
  const now = Date.now()
  const event = {
    communityId: 'run',
    createdAt: now,
    priorityAccess: {durationInDays: 7, enabled: true},
    timestamp: now + startsIn,
  }
  const store = configureStore({reducer: rootReducer})
  const {result} = await renderHook(() => usePriorityAccessEvent({relation: 'member'}), {
    wrapper: ({children}) => (
      <Provider store={store}>
        <QueryClientProvider client={createQueryClient()}>
          <ActiveEventContext value={[{...noActiveEvent, event}, () => undefined]}>
            {children}
          </ActiveEventContext>
        </QueryClientProvider>
      </Provider>
    ),
  })
  expect(result.current.priorityAccessButtonLabel).toBe(label)
})
