import {configureStore} from '@reduxjs/toolkit'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {rootReducer} from '@/model/root/rootReducer'
import {PersonalInvitePreview} from './PersonalInvitePreview'

jest.mock('@/model/data/database/FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({ref: () => ({off: jest.fn(), on: jest.fn()})}),
}))

it.each([
  [PaidMembershipStatus.NONE, 1],
  [PaidMembershipStatus.TRIAL_EXPIRED, 0],
  [PaidMembershipStatus.CANCELED_UNPAID, 0],
])('offers a free trial only to users who never had a membership: %s', async (status, lines) => {
  const {auth, stripe} = configureStore({reducer: rootReducer}).getState()
  const store = configureStore({
    preloadedState: {
      auth: {...auth, activeUserId: 'ann'},
      stripe: {
        ...stripe,
        membershipPlans: {singer: {id: 'singer', name: 'Singer'}},
        membershipStatus: {choir: {ann: {status}}},
      },
    },
    reducer: rootReducer,
  })
  const membership = {freeTrialDurationDays: 14, membershipTierId: 'singer'}
  await render(
    <Provider store={store}>
      <PersonalInvitePreview invite={{communityId: 'choir', membership}} />
    </Provider>,
  )
  expect(screen.getByText('Singer')).toBeOnTheScreen()
  expect(screen.queryAllByText('14 days')).toHaveLength(lines)
})
