import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {render} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import type {EventAttendance} from '@/model/events/eventRecords'
import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {EventAttendanceListItem} from './EventAttendanceListItem'

jest.mock('@/features/members/rows/MemberListItemCompact', () => ({
  MemberListItemCompact: ({action}: {action: unknown}) => action,
}))
jest.mock('@/features/registration/RsvpOptionsMenu', () => ({RsvpOptionsMenu: () => null}))
jest.mock('@/ui/buttons/ZorviIconButton', () => ({ZorviIconButton: jest.fn(() => null)}))
jest.mock('@/ui/overlays/snackbar/useShowSnackbar', () => ({useShowSnackbar: () => jest.fn()}))

it('re-renders only the row of the attendee who checks in', async () => {
  const store = configureStore({reducer: combineReducers(sharedRootReducerConfig())})
  const list = (eventAttendance: EventAttendance) => (
    <Provider store={store}>
      <ActiveEventContext value={[{...noActiveEvent, eventAttendance}, () => undefined]}>
        <EventAttendanceListItem mode="onlyAttendees" userId="ann" />
        <EventAttendanceListItem mode="onlyAttendees" userId="bob" />
      </ActiveEventContext>
    </Provider>
  )
  const [ann, bob] = [{fullName: 'Ann'}, {fullName: 'Bob'}]
  const {rerender} = await render(list({ann, bob}))
  const button = jest.mocked(ZorviIconButton)
  button.mockClear()
  await rerender(list({ann: {...ann, checkedIn: true}, bob}))
  expect(button.mock.calls.map(([props]) => props.accessibilityLabel)).toEqual(['Checked in: Ann'])
})
