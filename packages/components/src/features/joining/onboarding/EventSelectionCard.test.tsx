import {configureStore} from '@reduxjs/toolkit'
import {render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {startTranslations} from '@/translations/startTranslations'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {EventSelectionCard} from './EventSelectionCard'

jest.mock('@/features/events/cards/NewEventCard', () => ({
  NewEventCard: ({rightElement}: {rightElement: ReactNode}) => rightElement,
}))
jest.mock('@/features/registration/RegistrationFlow', () => ({RegistrationFlow: () => null}))

it.each([
  ['lets invited users register', 'invited', 'Register'],
  ['lets registered users cancel', 'yes', 'Cancel'],
])('%s', async (_, going, label) => {
  startTranslations()
  const state = {auth: {activeUserId: 'u1'}, events: {eventAttendance: {e1: {u1: {going}}}}}
  await render(
    <Provider store={configureStore({reducer: () => state})}>
      <SnackbarDispatchContext value={jest.fn()}>
        <EventSelectionCard buttonTestID="" eventId="e1" onChange={jest.fn()} testID="" />
      </SnackbarDispatchContext>
    </Provider>,
  )
  expect(screen.getByRole('button')).toHaveTextContent(label)
})
