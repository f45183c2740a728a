import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {LoggingService} from '@/model/analytics/LoggingService'
import {SignedInAction} from '@/model/auth/authActions'
import {CleanUpAllSharedListeners} from '@/model/data/database/Listeners'
import {signInLeader, startTestBackEnd, until} from '@/model/data/testBackEnd'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {PaymentsFirebase} from './PaymentsFirebase'
import {StripeFirebase} from './StripeFirebase'
import {
  selectGroupStripeAccount,
  selectStripeCommunityToAccountMap,
  selectStripeGroupPayments,
  selectStripeMembershipStatus,
  selectStripeUser,
} from './stripeSelectors'

/** Leads the choir, which has paid memberships, and the runners, which has none. */
const userId = 'sample-leader'
const [choir, runners] = ['sample-choir', 'sample-runners']

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
})
afterAll(() => backEnd.stop())
afterEach(CleanUpAllSharedListeners)

const start = () => {
  const store = configureStore({
    middleware: getDefault => getDefault({immutableCheck: false, serializableCheck: false}),
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(SignedInAction(userId))
  return store
}

it('creates a customer for a new user with a single request', async () => {
  const {dispatch, getState} = start()
  const customer = `stripe/users/${userId}`
  let count = 0
  backEnd.world.database.onChange(paths => {
    if (paths.some(path => path[0] === 'paymentProvider')) count += 1
  })
  backEnd.world.faults.set('stripe-createCustomer', {code: '', delay: 100, times: 1})
  dispatch(StripeFirebase.UserListener(userId, new LoggingService()))
  // Updates of the user's record that contain no customer.
  await until(() => selectStripeUser(getState()) === null)
  for (const days of [1, 2]) {
    backEnd.world.database.write({[`${customer}/freeTrialOverrides/x/freeTrialNumDays`]: days})
  }
  await until(() => selectStripeUser(getState())?.customerId)
  expect(count).toBe(1)
})

it('stores the status "none" for a user who is missing in the group’s list', async () => {
  const {dispatch, getState} = start()
  dispatch(PaymentsFirebase.PaidMembershipStatusListener_ForGroup(choir))
  await until(() => selectStripeMembershipStatus(getState())[choir])
  expect(selectStripeMembershipStatus(getState())[choir]).toMatchObject({
    [userId]: {status: 'none'},
    'sample-supporter': {status: 'active'},
  })
})

it('loads the account of a group, and recognizes a group without one', async () => {
  const {dispatch, getState} = start()
  dispatch(StripeFirebase.CommunityMetadataListener(choir))
  dispatch(StripeFirebase.CommunityMetadataListener(runners))
  await until(() => selectGroupStripeAccount(getState(), choir))
  expect(selectGroupStripeAccount(getState(), choir)).toMatchObject({country: 'US'})
  await until(() => runners in selectStripeCommunityToAccountMap(getState()))
  expect(selectStripeCommunityToAccountMap(getState())[runners]).toBe('')
})

it('loads only new payments of a group, including those with the same timestamp', async () => {
  const {dispatch, getState} = start()
  const pay = (id: string, timestampPayment: number) =>
    backEnd.world.database.write({
      [`stripe/communityPayments/${runners}/${id}`]: {amountInCents: 100, id, timestampPayment},
    })
  const held = () => Object.keys(selectStripeGroupPayments(getState())[runners] ?? {})
  backEnd.world.database.write({[`stripe/communityPayments/${runners}`]: null})
  pay('first', 1000)
  await dispatch(StripeFirebase.CommunityPaymentsListener(runners))
  expect(held()).toEqual(['first'])
  CleanUpAllSharedListeners()
  pay('twin', 1000)
  await dispatch(StripeFirebase.CommunityPaymentsListener(runners))
  expect(held()).toEqual(['first', 'twin'])
  pay('later', 2000)
  await until(() => held().includes('later'))
})
