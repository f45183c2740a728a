import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {EventSelectionCard} from './EventSelectionCard'

jest.mock('@/features/events/cards/NewEventCard', () => ({
  NewEventCard: ({rightElement}: {rightElement: ReactNode}) => rightElement,
}))
jest.mock('@/features/registration/RegistrationFlow', () => ({RegistrationFlow: () => null}))

jest.mock('@/model/events/EventsFirebase', () => ({FirebaseRemoveRsvp: async () => undefined}))

const open = async (attendance: object) => {
  startTranslations()
  const state = {auth: {activeUserId: 'u1'}, events: {eventAttendance: {e1: {u1: attendance}}}}
  const dispatchSnackbar = jest.fn()
  await render(
    <Provider store={configureStore({reducer: () => state})}>
      <SnackbarDispatchContext value={dispatchSnackbar}>
        <EventSelectionCard buttonTestID="" eventId="e1" onChange={jest.fn()} testID="" />
      </SnackbarDispatchContext>
    </Provider>,
  )
  return dispatchSnackbar
}

it.each([
  ['lets invited users register', {going: 'invited'}, 'Register'],
  ['lets users who aren’t going register', {going: 'no'}, 'Register'],
  ['lets registered users cancel', {going: 'yes'}, 'Cancel'],
  ['tells hosts that they are hosting', {going: 'no', hosting: true}, 'You are hosting'],
])('%s', async (_, attendance, label) => {
  await open(attendance)
  expect(screen.getByRole('button')).toHaveTextContent(label)
})

it('clears the error of another event when a registration is canceled', async () => {
  const dispatchSnackbar = await open({going: 'yes'})
  await fireEvent.press(screen.getByRole('button'))
  expect(dispatchSnackbar).toHaveBeenCalledWith({type: 'clearFailure'})
})
