import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {UserImpressionMetricsLoaded} from '@/model/analytics/userEventsSlice'
import {useCheckInMilestoneAlertVisibility} from '@/model/events/milestones/checkInMilestones'
import {CheckInMilestoneVariant} from '@/model/events/milestones/CheckInMilestoneVariant'
import {rootReducer} from '@/model/root/rootReducer'
import {isTyping} from '@/ui/inputs/isTyping'
import {useMarkOverlayOpen} from '@/ui/overlays/layers/openOverlays'
import {useAutoOpenCheckInMilestoneModal} from './CheckInMilestoneAlert'

jest.mock('@/ui/inputs/isTyping', () => ({isTyping: jest.fn(() => false)}))

const milestone = {
  eventEndsAt: Date.now(),
  eventId: 'run',
  variant: CheckInMilestoneVariant.firstCheckIn,
}

it.each([
  ['was already open', true],
  ['opened at the same time', false],
])('opens once, after typing, and after an overlay that %s has closed', async (_, wasWriting) => {
  const store = configureStore({reducer: rootReducer})
  store.dispatch(UserImpressionMetricsLoaded({}))
  const wrapper = ({children}: {children: ReactNode}) => (
    <Provider store={store}>{children}</Provider>
  )
  const {rerender, result} = await renderHook(
    ({hasCome, isWriting}: {hasCome: boolean; isWriting: boolean}) => {
      useMarkOverlayOpen(isWriting)
      useAutoOpenCheckInMilestoneModal(hasCome ? milestone : undefined)
      return useCheckInMilestoneAlertVisibility()
    },
    {initialProps: {hasCome: false, isWriting: wasWriting}, wrapper},
  )
  await rerender({hasCome: true, isWriting: true})
  expect(result.current[0]).toBe(false)
  jest.mocked(isTyping).mockReturnValueOnce(true)
  await rerender({hasCome: true, isWriting: false})
  expect(result.current[0]).toBe(false)
  await rerender({hasCome: true, isWriting: true})
  await rerender({hasCome: true, isWriting: false})
  expect(result.current[0]).toBe(true)
  // The impression may not be stored yet, so the hook itself must remember the milestone.
  await act(async () => result.current[2]())
  expect(result.current[0]).toBe(false)
})
