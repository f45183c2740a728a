import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {CommunityProfileLoaded} from '@/model/groups/groupsActions'
import {
  StripeAccountMappingUpdated,
  StripeMembershipStatusLoaded_ForGroup,
  StripeSubscriptionsMembershipPlanLoaded,
  StripeUserUpdated,
} from './stripeActions'
import {
  selectGroupStripeAccount,
  selectStripeCommunityToAccountMap,
  selectStripeMembershipStatus,
  selectStripeMembershipTiers,
  selectStripeUser,
} from './stripeSelectors'
import {StripeReducer} from './stripeSlice'

const makeStore = () =>
  configureStore({
    middleware: getDefault => getDefault({immutableCheck: false, serializableCheck: false}),
    reducer: combineReducers({stripe: StripeReducer}),
  })

it('stores the plans of all viewed groups, and removes a deleted one', () => {
  const store = makeStore()
  const tea = {id: 'tea', name: 'Tea'}
  const cake = {id: 'cake', name: 'Cake'}
  store.dispatch(CommunityProfileLoaded({communityId: 'a', profile: {membershipPlans: {tea}}}))
  store.dispatch(CommunityProfileLoaded({communityId: 'b', profile: {membershipPlans: {cake}}}))
  store.dispatch(CommunityProfileLoaded({communityId: 'c', profile: {}}))
  expect(selectStripeMembershipTiers(store.getState())).toEqual({cake, tea})
  store.dispatch(StripeSubscriptionsMembershipPlanLoaded({plan: null, planId: 'tea'}))
  expect(selectStripeMembershipTiers(store.getState())).toEqual({cake})
})

it('keeps the other members’ record objects when one status changes', () => {
  const store = makeStore()
  const load = (annStatus: 'active' | 'past_due') =>
    store.dispatch(
      StripeMembershipStatusLoaded_ForGroup({
        communityId: 'a',
        users: {ann: {status: annStatus}, ben: {status: 'trialing'}},
      }),
    )
  load('active')
  const before = selectStripeMembershipStatus(store.getState()).a
  load('active')
  expect(selectStripeMembershipStatus(store.getState()).a).toBe(before)
  load('past_due')
  const after = selectStripeMembershipStatus(store.getState()).a
  expect(after?.ann).toEqual({status: 'past_due'})
  expect(after?.ben).toBe(before?.ben)
})

it('distinguishes a group without an account from one that is not loaded', () => {
  const store = makeStore()
  expect(selectStripeCommunityToAccountMap(store.getState()).a).toBeUndefined()
  store.dispatch(StripeAccountMappingUpdated({accountId: '', communityId: 'a'}))
  expect(selectStripeCommunityToAccountMap(store.getState()).a).toBe('')
  expect(selectGroupStripeAccount(store.getState(), 'a')).toBeNull()
})

it('clears the state on sign-out', () => {
  const store = makeStore()
  store.dispatch(StripeUserUpdated({customerId: 'cus_1', id: 'ann'}))
  store.dispatch(SigningOutAction())
  expect(selectStripeUser(store.getState())).toBeNull()
})
