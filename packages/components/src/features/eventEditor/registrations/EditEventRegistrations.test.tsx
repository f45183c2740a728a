import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import type {EventRegistrationType} from '@/model/events/eventRecords'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {EditEventRegistrations} from './EditEventRegistrations'

jest.mock('@/ui/forms/LeaveGuard', () => ({LeaveGuard: () => null}))
const mockPriceInput = jest.fn((_: {currency?: string}) => null)
jest.mock('@/features/payments/money/PriceInput', () => ({
  PriceInput: (props: object) => mockPriceInput(props),
}))
jest.mock('@/model/events/openEvent/useEventAttendance', () => ({useEventAttendance: () => ({})}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

const relay = {currency: 'usd', name: 'Relay', order: 1, priceInCents: 2000}
const change = jest.fn()

const renderRegistrations = (eventCurrency?: string, type: EventRegistrationType = relay) =>
  render(
    <Provider store={configureStore({reducer: rootReducer})}>
      <SafeAreaProvider initialMetrics={metrics}>
        <SnackbarProvider>
          <CommunityContext value={{communityId: 'run', communityProfile: null}}>
            <EditEventRegistrations
              absorbFees={false}
              canRegisterInterested
              canRegisterNotGoing
              canRemove
              currency="eur"
              eventCurrency={eventCurrency}
              eventId=""
              onChangeCanRegisterInterested={jest.fn()}
              onChangeCanRegisterNotGoing={jest.fn()}
              onChangeRegistrationTypes={change}
              registrationTypes={{relay: type}}
            />
          </CommunityContext>
        </SnackbarProvider>
      </SafeAreaProvider>
    </Provider>,
  )

it("keeps a ticket's currency if the group has chosen another one since", async () => {
  await renderRegistrations()
  expect(screen.getByText('Relay · $20', {includeHiddenElements: true})).toBeOnTheScreen()
  await fireEvent.press(screen.getByRole('button', {name: 'Edit: Relay'}))
  await fireEvent.changeText(screen.getByLabelText('Label'), 'Relay of four')
  await fireEvent.press(screen.getByRole('button', {name: 'Save'}))
  expect(change).toHaveBeenCalledWith({
    relay: expect.objectContaining({currency: 'usd', name: 'Relay of four', priceInCents: 2000}),
  })
})

it('asks for the price of a new ticket in the currency of the event’s single price', async () => {
  await renderRegistrations('usd')
  await fireEvent.press(screen.getByTestId('EditEvent_AddRegistration'))
  expect(mockPriceInput).toHaveBeenLastCalledWith(expect.objectContaining({currency: 'usd'}))
})

it("shows the default ticket's name in the host's language, also in the form", async () => {
  await renderRegistrations(undefined, {name: '参加'})
  await fireEvent.press(screen.getByRole('button', {name: 'Edit: Going'}))
  expect(screen.getByLabelText('Label')).toHaveDisplayValue('Going')
})
