import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityProfileLoaded} from '@/model/groups/groupsActions'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import type {SubscriptionRecord} from '@/model/payments/membershipRecords'
import {
  StripeMembershipStatusLoaded_ForActiveUser,
  StripeSubscriptionsLoaded_ByActiveUser,
  StripeUserUpdated,
} from '@/model/payments/stripeActions'
import {selectGroupMembershipSignUp_CommunityId} from '@/model/payments/stripeSelectors'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {PaywallContextualMenu} from './PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from './PaywallVisibilityContext'
import {useActiveUserPaidMembershipStatus} from './useActiveUserPaidMembershipStatus'

const mockCall = jest.fn(async (_name: string, _payload: object): Promise<unknown> => ({}))
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({
    httpsCallable: (name: string) => async (payload: {warmUp?: boolean}) => ({
      data: payload.warmUp ? null : await mockCall(name, payload),
    }),
  }),
}))
jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
const client = createQueryClient()
beforeEach(() => {
  jest.useFakeTimers()
  mockCall.mockReset()
})
afterEach(() => {
  clearQueryCache(client)
  jest.useRealTimers()
})
const advanceTime = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds))

const profile = {
  communityId: 'run',
  membershipAcceptedProductIds: {product: true},
  membershipPlans: {
    plan: {
      active: true,
      id: 'plan',
      name: 'Runner',
      price: {amountInCents: 900},
      userVisible: true,
    },
  },
  membershipType: 'required',
}

const openGroup = async ({
  isExempt = false,
  onComplete,
}: {isExempt?: boolean; onComplete?: () => void} = {}) => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(SignedInAction('me'))
  store.dispatch(CommunityProfileLoaded({communityId: 'run', profile}))
  store.dispatch(StripeUserUpdated({customerId: 'cus', paymentMethod: {id: 'card', type: 'card'}}))
  const state = {roleBenefits: {paidMembershipExempt: isExempt}}
  client.setQueryData(CommunityStateQueryKey('run'), state)

  function Group() {
    const {canUpgradeMembership, onStartMembership, showPaywall} =
      useActiveUserPaidMembershipStatus({communityProfile: profile})
    if (canUpgradeMembership) return <Text>Support us</Text>
    return showPaywall ? <Offer onPress={() => onStartMembership('paywall')} /> : null
  }
  const view = await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <SafeAreaProvider initialMetrics={metrics}>
          <SnackbarProvider>
            <PaywallVisibilityContextProvider>
              <Group />
              <PaywallContextualMenu communityId="run" onComplete={onComplete} />
            </PaywallVisibilityContextProvider>
          </SnackbarProvider>
        </SafeAreaProvider>
      </Provider>
    </QueryClientProvider>,
  )
  const update = (action: UnknownAction) => act(async () => void store.dispatch(action))
  const {plan} = profile.membershipPlans
  return {
    deletePlan: () => {
      const membershipPlans = {plan: {...plan, active: false}}
      return update(
        CommunityProfileLoaded({communityId: 'run', profile: {...profile, membershipPlans}}),
      )
    },
    updatePrice: (amountInCents: number) => {
      const membershipPlans = {plan: {...plan, price: {amountInCents}}}
      return update(
        CommunityProfileLoaded({communityId: 'run', profile: {...profile, membershipPlans}}),
      )
    },
    loadStatus: (status: 'active' | 'none' | 'trialing') =>
      update(
        StripeMembershipStatusLoaded_ForActiveUser({
          communityId: 'run',
          membershipStatus: {status},
          userId: 'me',
        }),
      ),
    loadSubscriptions: (subscriptions: Record<string, SubscriptionRecord> = {}) =>
      update(StripeSubscriptionsLoaded_ByActiveUser(subscriptions)),
    signUp: () => selectGroupMembershipSignUp_CommunityId(store.getState()),
    unmount: view.unmount,
  }
}

const Offer = ({onPress}: {onPress: () => void}) => <Text onPress={onPress}>Pay first</Text>
const press = async (label: string) => {
  await fireEvent.press(await screen.findByText(label))
  // Buttons ignore a second press right after the first.
  await advanceTime(1000)
}
const purchases = () => mockCall.mock.calls.filter(([name]) => name === 'stripe-createSubscription')

it('asks for payment only after the membership status has loaded', async () => {
  const {loadStatus} = await openGroup()
  expect(screen.queryByText('Pay first')).toBeNull()
  await loadStatus('none')
  expect(screen.getByText('Pay first')).toBeVisible()
  await loadStatus('active')
  expect(screen.queryByText('Pay first')).toBeNull()
})

it('doesn’t ask users with an exempt role to pay', async () => {
  const {loadStatus} = await openGroup({isExempt: true})
  await loadStatus('none')
  expect(screen.queryByText('Pay first')).toBeNull()
})

it('doesn’t promote a membership whose plans were all deleted', async () => {
  const {deletePlan, loadStatus} = await openGroup()
  await loadStatus('trialing')
  expect(screen.getByText('Support us')).toBeVisible()
  await deletePlan()
  expect(screen.queryByText('Support us')).toBeNull()
})

it('sells nothing before the user’s subscriptions have loaded', async () => {
  const {loadStatus, loadSubscriptions} = await openGroup()
  await loadStatus('none')
  await press('Pay first')
  await press('Next')
  expect(screen.queryByText('Purchase')).toBeNull()
  await loadSubscriptions()
  expect(screen.getByText('Purchase')).toBeVisible()
})

it('ignores a press on "Purchase" right after the price has changed', async () => {
  const {updatePrice, loadStatus, loadSubscriptions} = await openGroup()
  await loadStatus('none')
  await loadSubscriptions()
  await press('Pay first')
  await press('Next')
  await updatePrice(1200)
  await press('Purchase')
  expect(purchases()).toEqual([])
  await press('Purchase')
  expect(purchases()).toEqual([
    ['stripe-createSubscription', expect.objectContaining({amountInCents: 1200})],
  ])
})

type Group = Awaited<ReturnType<typeof openGroup>>
it.each<[string, (group: Group) => Promise<void>, RegExp]>([
  ['a new price', ({updatePrice}) => updatePrice(1200), /What you pay, or when, has just changed/],
  ['the deletion of the plan', ({deletePlan}) => deletePlan(), /^This is no longer there/],
])(
  'doesn’t blame the card if %s ends the purchase during authentication',
  async (_, change, reason) => {
    const group = await openGroup()
    await group.loadStatus('none')
    await group.loadSubscriptions()
    await press('Pay first')
    await press('Next')
    let respond: (value: unknown) => void = () => undefined
    mockCall.mockReturnValue(new Promise(resolve => (respond = resolve)))
    await press('Purchase')
    await change(group)
    respond({status: 'incomplete'})
    await advanceTime(1000)
    expect(screen.getAllByText(reason)[0]).toBeOnTheScreen()
    expect(screen.queryByText('Payment failed.')).toBeNull()
  },
)

it('buys once and completes once, even if the screen unmounts', async () => {
  const onComplete = jest.fn()
  const {loadStatus, loadSubscriptions, signUp, unmount} = await openGroup({onComplete})
  await loadStatus('none')
  await loadSubscriptions()
  await press('Pay first')
  expect(signUp()).toBe('run')
  await press('Next')
  let respond: (value: unknown) => void = () => undefined
  mockCall.mockImplementation(name =>
    name === 'stripe-createSubscription'
      ? new Promise(resolve => (respond = resolve))
      : Promise.resolve({}),
  )
  await press('Purchase')
  await advanceTime(5000)
  expect(screen.queryByText('Purchase')).toBeNull()
  await unmount()
  respond({ok: true, status: 'active'})
  await advanceTime(10_000)
  expect(purchases()).toEqual([
    ['stripe-createSubscription', expect.objectContaining({communityId: 'run', priceId: 'plan'})],
  ])
  expect(onComplete).toHaveBeenCalledTimes(1)
  expect(signUp()).toBe('')
})

it('waits for the subscription’s record if the response to a purchase is lost', async () => {
  const {loadStatus, loadSubscriptions} = await openGroup()
  await loadStatus('none')
  await loadSubscriptions()
  await press('Pay first')
  await press('Next')
  mockCall.mockRejectedValue(Object.assign(new Error('offline'), {code: 'functions/unavailable'}))
  await press('Purchase')
  await advanceTime(6000)
  expect(screen.getByText(/to see whether your payment went through/)).toBeVisible()
  expect(screen.queryByText('Payment failed.')).toBeNull()
  await loadSubscriptions({s1: {id: 's1', priceId: 'plan', productId: 'product', status: 'active'}})
  await advanceTime(100)
  expect(screen.getByText(/Welcome|Thank you/)).toBeVisible()
})
