import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {use} from 'react'
import {Text} from 'react-native'
import {Provider} from 'react-redux'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {
  IncompletePaymentContext,
  IncompletePaymentContextProvider,
} from './IncompletePaymentContext'
import {PayNowWithServerButton} from './PayNowButtons'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: () => Promise.reject(new Error('not-found')),
}))
const mockRead = jest.fn()
jest.mock('@/model/data/calls/lostResponses', () => ({
  readLatest: async (path: string) => mockRead(path),
}))

const Outcome = () => <Text>{use(IncompletePaymentContext)[0].uiState}</Text>

it.each([
  ['a success if it was paid on another device', '/stripe/userPayments/me/due', 'paymentSuccess'],
  ['a failure if it was canceled in the meantime', '', 'hidden'],
])('shows a rejected payment as %s', async (_, storedPath, outcome) => {
  mockRead.mockImplementation(path => (path === storedPath ? {id: 'due'} : null))
  const store = configureStore({reducer: () => ({auth: {activeUserId: 'me'}})})
  const dispatchSnackbar = jest.fn()
  await render(
    <Provider store={store}>
      <SnackbarDispatchContext value={dispatchSnackbar}>
        <IncompletePaymentContextProvider>
          <PayNowWithServerButton payment={{id: 'due'}} />
          <Outcome />
        </IncompletePaymentContextProvider>
      </SnackbarDispatchContext>
    </Provider>,
  )
  await fireEvent.press(screen.getByRole('button', {name: 'Pay'}))
  // Removes an earlier error, then the one of this attempt, or shows it.
  await waitFor(() => expect(dispatchSnackbar).toHaveBeenCalledTimes(2))
  screen.getByText(outcome)
})
