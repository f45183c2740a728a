import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {EditEventRegistrations} from './EditEventRegistrations'

jest.mock('@/ui/forms/LeaveGuard', () => ({LeaveGuard: () => null}))
jest.mock('@/features/payments/money/PriceInput', () => ({PriceInput: () => null}))
jest.mock('@/model/events/openEvent/useEventAttendance', () => ({useEventAttendance: () => ({})}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it("keeps a ticket's currency if the group has chosen another one since", async () => {
  const relay = {currency: 'usd', name: 'Relay', order: 1, priceInCents: 2000}
  const change = jest.fn()
  await render(
    <Provider store={configureStore({reducer: rootReducer})}>
      <SafeAreaProvider initialMetrics={metrics}>
        <SnackbarProvider>
          <EditEventRegistrations
            absorbFees={false}
            canRegisterInterested
            canRegisterNotGoing
            canRemove
            currency="eur"
            eventId=""
            onChangeCanRegisterInterested={jest.fn()}
            onChangeCanRegisterNotGoing={jest.fn()}
            onChangeRegistrationTypes={change}
            registrationTypes={{relay}}
          />
        </SnackbarProvider>
      </SafeAreaProvider>
    </Provider>,
  )
  expect(screen.getByText('Relay · $20', {includeHiddenElements: true})).toBeOnTheScreen()
  await fireEvent.press(screen.getByRole('button', {name: 'Edit: Relay'}))
  await fireEvent.changeText(screen.getByLabelText('Label'), 'Relay of four')
  await fireEvent.press(screen.getByRole('button', {name: 'Save'}))
  expect(change).toHaveBeenCalledWith({
    relay: expect.objectContaining({currency: 'usd', name: 'Relay of four', priceInCents: 2000}),
  })
})
