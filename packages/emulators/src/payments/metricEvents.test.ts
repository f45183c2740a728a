import {DAY} from '../durations.ts'
import {joinGroup, leaveGroup} from '../records/groupMembers.ts'
import {openTestWorld} from '../testWorld.ts'
import type {Subscription} from './paymentRecords.ts'
import {confirmIntent, createIntent, createPaymentMethod} from './provider/provider.ts'
import type {CardBehaviour} from './provider/testCards.ts'
import {processDueMemberships} from './processMemberships.ts'

/** The climbers charge immediately, the choir after a trial of two weeks. */
const [climbers, choir] = ['sample-climbers', 'sample-choir']
const visitor = 'sample-visitor'

let test: ReturnType<typeof openTestWorld>
beforeEach(() => {
  test = openTestWorld()
})

const read = <T>(path: string) => test.world.database.read<T>(path)
const events = (groupId: string) =>
  Object.values(
    read<Record<string, {timestamp: number; type: string; userId: string}>>(
      `communityAdminMetrics/${groupId}/rawEvents`,
    ) ?? {},
  )
    .filter(({userId}) => userId === visitor)
    .toSorted((one, other) => one.timestamp - other.timestamp)
const types = (groupId: string) => events(groupId).map(({type}) => type)
const subscription = (groupId: string) =>
  read<Subscription>(`stripe/subscriptions/byGroup/${groupId}/${visitor}`) as Subscription
const saveCard = async (behaviour: CardBehaviour = 'accepted') => {
  await test.call(visitor, 'stripe-createCustomer')
  const {database} = test.world
  const customerId = read<string>(`stripe/users/${visitor}/customerId`) ?? ''
  const card = createPaymentMethod(database, {
    behaviour,
    brand: 'visa',
    country: 'US',
    expiresMonth: 1,
    expiresYear: 2040,
    last4: '4242',
  })
  confirmIntent(database, createIntent(database, {customerId}), {paymentMethodId: card.id})
}
const buy = (communityId: string, priceId: string) =>
  test.call(visitor, 'stripe-createSubscription', {communityId, priceId, source: 'user'})
const callWithSubscription = (name: string, groupId: string) =>
  test.call(visitor, name, {subscriptionId: subscription(groupId).id})
const passPeriod = (groupId: string) =>
  processDueMemberships(test.world, subscription(groupId).currentPeriodEndTimestamp + 1)

it('records the events of a paid membership, each in the same write as the change', async () => {
  const statusPath = `stripe/subscriptions/membershipStatus/${climbers}/${visitor}`
  const steps: boolean[] = []
  test.world.database.onChange(paths => {
    const texts = paths.map(path => path.join('/'))
    const isEvent = texts.some(
      path => path.startsWith('communityAdminMetrics') && read(`${path}/userId`) === visitor,
    )
    const isChange = texts.some(
      path => path.startsWith(statusPath) || path === `communityMembers/${climbers}/${visitor}`,
    )
    if (isEvent) steps.push(isChange)
  })

  await saveCard()
  await buy(climbers, 'climbers-monthly')
  passPeriod(climbers)
  await callWithSubscription('stripe-cancelSubscription', climbers)
  await callWithSubscription('stripe-cancelSubscription', climbers)
  await callWithSubscription('stripe-restoreSubscription', climbers)
  await saveCard('failsLater')
  passPeriod(climbers)
  await saveCard()
  leaveGroup(test.world.database, climbers, visitor)
  joinGroup(test.world.database, climbers, visitor)
  await callWithSubscription('stripe-restoreSubscription', climbers)
  leaveGroup(test.world.database, climbers, visitor)
  passPeriod(climbers)

  expect(types(climbers)).toEqual([
    'paidMembershipStarted',
    'paidMembershipCanceledByUser',
    'paidMembershipUncanceledByUser',
    'paidMembershipPastDue',
    'paidMembershipNowCurrent',
    'paidMembershipEnded',
    'paidMembershipRestarted',
    'paidMembershipEnded',
  ])
  expect(new Set(events(climbers).map(({timestamp}) => timestamp)).size).toBe(8)
  expect(steps).toEqual(Array(8).fill(true))
})

it('counts trial members as paying only after the first charge', async () => {
  await saveCard()
  joinGroup(test.world.database, choir, visitor)
  await buy(choir, 'choir-singer')
  await callWithSubscription('stripe-cancelSubscription', choir)
  await callWithSubscription('stripe-restoreSubscription', choir)
  expect(types(choir)).toEqual(['freeTrialStarted'])
  passPeriod(choir)
  expect(types(choir)).toEqual(['freeTrialStarted', 'freeTrialEnded', 'paidMembershipNowCurrent'])
})

it('records no events for free plans and changes between paid plans', async () => {
  const plans = `stripe/subscriptions/groupSettings/${climbers}/membershipPlans`
  test.world.database.write({
    [`${plans}/guest`]: {active: true, id: 'guest', price: {amountInCents: 0}, userVisible: true},
  })
  await saveCard()
  await buy(climbers, 'guest')
  expect(types(climbers)).toEqual([])
  const change = (tierId: string) =>
    test.call(visitor, 'stripe-changeSubscriptionPrice', {
      communityId: climbers,
      subscriptionId: subscription(climbers).id,
      tierId,
    })
  await change('climbers-monthly')
  await change('climbers-all-hours')
  expect(types(climbers)).toEqual(['paidMembershipStarted'])
  processDueMemberships(test.world, Date.now() + DAY)
  expect(types(climbers)).toHaveLength(1)
})
