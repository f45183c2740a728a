import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import type {EventAttendanceRecord} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {EventAttendanceButton} from './EventAttendanceButton'

let mockSelect = (_status: string, _registrationTypeId: string) => {}
jest.mock('@/features/registration/RsvpOptionsMenu', () => ({
  RsvpOptionsMenu: ({onSelect}: {onSelect: typeof mockSelect}) => {
    mockSelect = onSelect
    return null
  },
}))
jest.mock('@/ui/overlays/snackbar/useShowSnackbar', () => ({useShowSnackbar: () => jest.fn()}))

it('keeps somebody checked in whom another host checks in while the ticket is chosen', async () => {
  const update = jest.spyOn(EventsFirebase, 'UpdateEventCheckIn').mockResolvedValue({data: {}})
  const store = configureStore({reducer: combineReducers(sharedRootReducerConfig())})
  const attend = (rsvp?: EventAttendanceRecord) => (
    <Provider store={store}>
      <EventAttendanceButton
        eventId="event"
        isHost={false}
        mode="allMembers"
        registrationTypes={[{id: 'general'}, {id: 'vip'}]}
        rsvp={rsvp}
        userId="lee"
      />
    </Provider>
  )
  const {rerender} = await render(attend())
  await fireEvent.press(screen.getByRole('button'))
  await rerender(attend({checkedIn: true, going: 'yes', registrationTypeId: 'general'}))
  await act(() => mockSelect('yes', 'vip'))
  expect(update).toHaveBeenCalledWith(expect.objectContaining({checkedIn: true}))
})
