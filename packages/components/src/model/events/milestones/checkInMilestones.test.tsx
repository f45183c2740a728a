import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {DAY, MINUTE} from '@/model/time/durations'
import {findMilestones, useHighestCheckInMilestone} from './checkInMilestones'

const now = 100 * DAY

it.each([
  ['that ended 29 days ago is celebrated', 29, 'tenthCheckIn', true],
  ['that ended 31 days ago is ignored', 31, 'tenthCheckIn', false],
  ['that hasn’t ended is ignored', -1, 'firstCheckIn', false],
  ['with an unknown variant is ignored', 1, 'hundredthCheckIn', false],
])('a milestone at an event %s', (_, daysAgo, variant, isCelebrated) => {
  const milestone = {eventEndsAt: now - daysAgo * DAY, eventId: 'run', variant}
  const found = findMilestones({checkInMilestoneByVariant: {[variant]: milestone}}, now)
  expect(found).toEqual(isCelebrated ? [milestone] : [])
})

it('celebrates as soon as the event has ended, if the app stays open after the check-in', async () => {
  jest.useFakeTimers()
  const store = configureStore({reducer: rootReducer})
  const reached = {eventEndsAt: Date.now() + 5 * MINUTE, eventId: 'run', variant: 'firstCheckIn'}
  const checkInMilestoneByVariant = {firstCheckIn: reached}
  store.dispatch(UserSettingsChanged({groupSettings: {group: {checkInMilestoneByVariant}}}))
  const {result} = await renderHook(() => useHighestCheckInMilestone('group'), {
    wrapper: ({children}: {children: ReactNode}) => <Provider store={store}>{children}</Provider>,
  })
  expect(result.current).toBeUndefined()
  await act(async () => jest.advanceTimersByTime(7 * MINUTE))
  expect(result.current).toEqual(reached)
})
