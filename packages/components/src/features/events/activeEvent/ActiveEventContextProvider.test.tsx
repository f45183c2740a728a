import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {render, screen} from '@testing-library/react-native'
import {useContext} from 'react'
import {Text} from 'react-native'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {attachListener} from '@/model/data/database/attachListener'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {StripeOneEventPaymentLoaded} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import {ActiveEventContextProvider} from './ActiveEventContextProvider'

jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))
jest.mock('@/model/data/database/FirebaseDatabase', () => {
  const query = {
    limitToLast: () => query,
    on: () => undefined,
    orderByChild: () => query,
    startAt: () => query,
  }
  return {FirebaseDatabase: () => ({ref: () => query})}
})

const PaidState = () => <Text>{String(useContext(ActiveEventContext)[0].hasAlreadyPaid)}</Text>

it('knows that the user has paid, even if the event has become free since', async () => {
  const store = configureStore({reducer: rootReducer})
  store.dispatch(SignedInAction('ann'))
  const payment = {priceInCents: 900, status: 'paid'} as const
  jest.mocked(attachListener).mockImplementation((_, kind, eventId) => {
    if (kind === 'EVENT_PAYMENTS_FOR_USER')
      store.dispatch(StripeOneEventPaymentLoaded({eventId, payment, userId: 'ann'}))
  })
  await render(
    <Provider store={store}>
      <QueryClientProvider client={createQueryClient()}>
        <ActiveEventContextProvider eventForTest={{communityId: 'runners'}} eventId="run">
          <PaidState />
        </ActiveEventContextProvider>
      </QueryClientProvider>
    </Provider>,
  )
  expect(screen.getByText('true')).toBeVisible()
})
