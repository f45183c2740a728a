import {DAY} from '../durations.ts'
import {banMember} from '../leaving/banMember.ts'
import {joinGroup, leaveGroup} from '../records/groupMembers.ts'
import {openTestWorld} from '../testWorld.ts'
import type {MembershipStatus, Subscription} from './paymentRecords.ts'
import {
  authenticateIntent,
  confirmIntent,
  createPaymentMethod,
  findIntents,
} from './provider/provider.ts'
import type {CardBehaviour} from './provider/testCards.ts'
import {remindOfDues} from './remindOfDues.ts'
import {processDueMemberships} from './processMemberships.ts'

const group = 'sample-climbers'
const [monthly, allHours, yearly] = ['climbers-monthly', 'climbers-all-hours', 'climbers-yearly']
const visitor = 'sample-visitor'

let {call: callFunction, printed, world} = openTestWorld()
beforeEach(() => {
  ;({call: callFunction, printed, world} = openTestWorld())
})

const call = (name: string, data: object, userId = visitor) => callFunction(userId, name, data)
const read = <T>(path: string) => world.database.read<T>(path)
const buy = (priceId = monthly, data: object = {}) =>
  call('stripe-createSubscription', {communityId: group, priceId, source: 'user', ...data})
const addCard = (behaviour: CardBehaviour) =>
  createPaymentMethod(world.database, {
    behaviour,
    brand: 'visa',
    country: 'US',
    expiresMonth: 1,
    expiresYear: 2040,
    last4: '4242',
  })
const saveCard = async (behaviour: CardBehaviour = 'accepted') => {
  const {setupIntentClientSecret} = (await call('stripe-createSetupIntent', {})) as Record<
    string,
    string
  >
  const [intent] = findIntents(world.database, one => one.secret === setupIntentClientSecret)
  const paymentMethodId = addCard(behaviour).id
  const confirmed = confirmIntent(world.database, intent!, {paymentMethodId})
  authenticateIntent(world.database, confirmed, true)
}
const payments = () =>
  Object.values(
    read<Record<string, {amountInCents: number}>>(`stripe/userPayments/${visitor}`) ?? {},
  )
const debts = () => Object.keys(read<object>(`stripe/incompletePayments/${visitor}`) ?? {})
const status = () =>
  read<MembershipStatus>(`stripe/subscriptions/membershipStatus/${group}/${visitor}`)?.status
const subscription = () =>
  read<Subscription>(`stripe/subscriptions/byGroup/${group}/${visitor}`) as Subscription
const isMember = () => read(`communityMembers/${group}/${visitor}`) !== null

/** Creates a role that exempts from membership fees. */
const exemptRole = {
  [`communityRoles/${group}/spared`]: {
    benefits: {paidMembershipExempt: true},
    id: 'spared',
    order: 9,
  },
}
const holdsRole = `communityRoleMembers/${group}/spared/${visitor}`

describe('a group that approves newcomers', () => {
  const assignment = `stripe/subscriptions/membershipPlanAssignments/${group}/${visitor}`
  const requireApproval = () =>
    world.database.write({[`communityProfiles/${group}/newMemberApprovalPolicy`]: 'manual'})

  it('refuses a removed member whose plan was assigned before the removal', async () => {
    joinGroup(world.database, group, visitor)
    requireApproval()
    world.database.write({[assignment]: monthly})
    await saveCard()
    leaveGroup(world.database, group, visitor)
    await expect(buy()).rejects.toThrow('approves')
  })

  it('cancels a purchase that waited for the bank for a month', async () => {
    await saveCard('asksAlways')
    await buy()
    const [intent] = findIntents(world.database, one => one.status === 'requires_action')
    requireApproval()
    processDueMemberships(world, Date.now() + 30 * DAY)
    const [expired] = findIntents(world.database, one => one.id === intent?.id)
    authenticateIntent(world.database, expired!, true)
    expect(isMember()).toBe(false)
  })

  it('doesn’t let users join by paying for a declined purchase', async () => {
    await saveCard('failsLater')
    joinGroup(world.database, group, visitor)
    await buy()
    leaveGroup(world.database, group, visitor)
    await buy()
    requireApproval()
    for (const intent of findIntents(world.database, one => one.amount !== undefined)) {
      confirmIntent(world.database, intent, {paymentMethodId: addCard('accepted').id})
    }
    expect([isMember(), payments().map(one => one.amountInCents)]).toEqual([false, [2400, -2400]])
  })
})

describe('a purchase that the bank confirms later', () => {
  const leaderId = () => Object.keys(read(`communityProfiles/${group}/leadUserIds`) ?? {})[0] ?? ''
  const buyWithInvite = async () => {
    const role = {communityId: group, id: 'r1', name: 'Key holders', order: 9, roleType: 'custom'}
    world.database.write({
      'invites/personal/own': {
        communityId: group,
        creationTimestamp: Date.now(),
        owner: {userId: leaderId()},
        roleId: 'r1',
        type: 'personal',
      },
      [`communityRoles/${group}/r1`]: role,
      [`userSettings/${visitor}/personalInviteIds/own`]: true,
    })
    await saveCard('asksAlways')
    await buy(monthly, {inviteId: 'own'})
    const [intent] = findIntents(world.database, one => one.status === 'requires_action')
    return () => authenticateIntent(world.database, intent!, true)
  }
  const roles = () => Object.keys(read<object>(`communityRoleMembers/${group}/r1`) ?? {})

  it('grants the role of its invite', async () => {
    const pay = await buyWithInvite()
    pay()
    expect([isMember(), roles()]).toEqual([true, [visitor]])
  })

  it('grants no role that was deleted in the meantime', async () => {
    const pay = await buyWithInvite()
    world.database.write({[`communityRoles/${group}/r1`]: null})
    pay()
    expect([isMember(), roles()]).toEqual([true, []])
  })

  it('is refunded if the invite was deleted and the group requires approval', async () => {
    const pay = await buyWithInvite()
    world.database.write({
      [`communityProfiles/${group}/newMemberApprovalPolicy`]: 'manual',
      'invites/personal/own': null,
    })
    pay()
    expect([isMember(), roles(), status()]).toEqual([false, [], undefined])
    expect(payments().map(one => one.amountInCents)).toEqual([2400, -2400])
    expect(printed.join()).toContain('didn’t begin, so CHF\u00a024.00 was refunded')
  })
})

describe('buying a membership', () => {
  it('charges once, adds the member and records the payment, in one write', async () => {
    await saveCard()
    const steps: boolean[] = []
    world.database.onChange(() => steps.push(isMember() === (status() === 'active')))
    expect(await buy()).toEqual({ok: true, status: 'active'})
    expect(await buy()).toEqual({ok: true, status: 'active'})
    expect(steps).not.toContain(false)
    expect(payments()).toMatchObject([{amountInCents: 2400}])
    const [paymentId] = Object.keys(read<object>(`stripe/userPayments/${visitor}`) ?? {})
    expect(read(`stripe/communityPayments/${group}/${paymentId}/payerUserId`)).toBe(visitor)
    const [leaderId] = Object.keys(read<object>(`communityProfiles/${group}/leadUserIds`) ?? {})
    const notification = read<{type: string}>(
      `inbox/notifications/${leaderId}/member_${group}_${visitor}`,
    )
    expect(notification?.type).toBe('Members_NewMember')
  })

  it('creates separate subscriptions for two simultaneous purchases', async () => {
    await saveCard()
    const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now())
    const other = 'sample-supporter'
    await Promise.all([
      buy(),
      call('stripe-createSubscription', {communityId: group, priceId: monthly}, other),
    ])
    clock.mockRestore()
    const otherSubscription = read<Subscription>(`stripe/subscriptions/byGroup/${group}/${other}`)
    expect(otherSubscription?.status).toBe('active')
    expect(otherSubscription?.id).not.toBe(subscription().id)
  })

  it('adds the initiation fee only to the first payment', async () => {
    await saveCard()
    await buy(allHours)
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect(payments().map(one => one.amountInCents)).toEqual([5450, 3950])
  })

  it('returns the same payment while it waits for the bank', async () => {
    await saveCard('asksAlways')
    const answer = await buy()
    expect(answer).toMatchObject({ok: false, status: 'incomplete'})
    expect(await buy()).toEqual(answer)
    expect([isMember(), status(), payments()]).toEqual([false, undefined, []])

    const [intent] = findIntents(world.database, one => one.status === 'requires_action')
    authenticateIntent(world.database, intent!, true)
    expect([isMember(), status(), payments().length]).toEqual([true, 'active', 1])
  })

  it('charges a new card while the former one waits for the bank', async () => {
    await saveCard('asksAlways')
    await buy()
    await saveCard()
    expect(await buy()).toEqual({ok: true, status: 'active'})
    expect(findIntents(world.database, one => one.status === 'requires_action')).toEqual([])
    expect(payments()).toHaveLength(1)
  })

  it('can be repeated after a declined charge, which leaves no debt', async () => {
    await saveCard('failsLater')
    expect(await buy()).toEqual({ok: false, status: 'incomplete'})
    const badge = read(`inAppBadges/${visitor}/incompletePayments`)
    expect([isMember(), debts(), badge]).toEqual([false, [], null])
    await saveCard()
    expect(await buy()).toMatchObject({ok: true})
    // An open page of the bank can still try to complete the declined payment.
    for (const intent of findIntents(world.database, one => one.purpose?.userId === visitor)) {
      confirmIntent(world.database, intent, {paymentMethodId: addCard('accepted').id})
    }
    expect([debts(), payments().length]).toEqual([[], 1])
  })

  it.each([
    ['was declined', 'failsLater'],
    ['waited for the bank', 'asksAlways'],
  ] as const)('expires a day after its payment %s', async (_, behaviour) => {
    await saveCard(behaviour)
    await buy()
    const findPurchase = () =>
      findIntents(world.database, one => one.purpose?.userId === visitor)[0]
    // Earlier versions stored declined purchases as debts.
    const debt = `stripe/incompletePayments/${visitor}/${String(findPurchase()?.purpose?.paymentId)}`
    world.database.write({[debt]: {amountInCents: 2400}})
    processDueMemberships(world, Date.now() + DAY - 1000)
    expect(findPurchase()?.status).toMatch(/^requires/)
    processDueMemberships(world, Date.now() + DAY)
    expect([findPurchase()?.status, debts()]).toEqual(['canceled', []])
  })

  it.each([
    ['initiation fee', {initiationFeeInCents: 0}],
    ['price', {amountInCents: 950}],
    ['billing interval', {interval: 'year'}],
  ])('refuses a purchase if the user saw another %s', async (_, other) => {
    await saveCard()
    const shown = {
      amountInCents: 3950,
      initiationFeeInCents: 1500,
      interval: 'month',
      intervalCount: 1,
    }
    await expect(buy(allHours, {...shown, ...other})).rejects.toMatchObject({
      details: {reason: 'price-changed'},
    })
    expect(payments()).toEqual([])
    expect(await buy(allHours, shown)).toMatchObject({ok: true})
  })

  it('refuses a purchase if the user saw a free trial that has since ended', async () => {
    await saveCard()
    await call('members-joinCommunity', {communityId: 'sample-choir'})
    const shown = {billingStartsAt: Date.now() + 14 * DAY, communityId: 'sample-choir'}
    const override = `stripe/subscriptions/freeTrialOverrides/sample-choir/${visitor}`
    world.database.write({[override]: {freeTrialEnd: Date.now() - 1000, freeTrialNumDays: 0}})
    const refusal = {details: {reason: 'price-changed'}}
    await expect(buy('choir-singer', shown)).rejects.toMatchObject(refusal)
    await buy('choir-singer', {...shown, billingStartsAt: 0})
    expect(payments()).toMatchObject([{amountInCents: 1200}])
  })

  const plan = `stripe/subscriptions/groupSettings/${group}/membershipPlans/${monthly}`
  it.each([
    [
      'the buyer gets a free trial',
      `stripe/subscriptions/freeTrialOverrides/${group}/${visitor}/freeTrialEnd`,
      Date.now() + 30 * DAY,
    ],
    ['its initiation fee changes', `${plan}/firstIntervalAdjustment/amountInCents`, 500],
    ['its plan is deleted', `${plan}/active`, false],
  ])('cancels a purchase that waits for the bank when %s', async (_, path, value) => {
    await saveCard('asksAlways')
    await buy()
    world.database.write({[path]: value})
    const [intent] = findIntents(world.database, one => one.purpose?.userId === visitor)
    authenticateIntent(world.database, intent!, true)
    expect([intent?.status, payments(), isMember()]).toEqual(['canceled', [], false])
  })

  it('charges nothing during the free trial, and once after it', async () => {
    await saveCard()
    const choir = {communityId: 'sample-choir', priceId: 'choir-singer'}
    expect(await call('stripe-createSubscription', choir)).toEqual({ok: true, status: 'trialing'})
    expect(payments()).toEqual([])
    processDueMemberships(world, Date.now() + 15 * DAY)
    processDueMemberships(world, Date.now() + 15 * DAY)
    expect(payments()).toMatchObject([{amountInCents: 1200}])
  })

  it('gives one free trial per user, even after leaving and rejoining', async () => {
    await saveCard()
    const choir = {communityId: 'sample-choir'}
    await buy('choir-singer', choir)
    leaveGroup(world.database, 'sample-choir', visitor)
    processDueMemberships(world, Date.now() + 15 * DAY)
    expect(payments()).toEqual([])
    await expect(call('members-joinCommunity', choir)).rejects.toThrow('membership')
    expect(await buy('choir-singer', choir)).toEqual({ok: true, status: 'active'})
    expect(payments()).toMatchObject([{amountInCents: 1200}])
  })

  it('charges immediately if an admin has ended the free trial', async () => {
    await saveCard()
    await call('members-joinCommunity', {communityId: 'sample-choir'})
    const override = `stripe/subscriptions/freeTrialOverrides/sample-choir/${visitor}`
    world.database.write({[override]: {freeTrialEnd: Date.now() - 1000, freeTrialNumDays: 0}})
    await buy('choir-singer', {communityId: 'sample-choir'})
    expect(payments()).toMatchObject([{amountInCents: 1200}])
  })

  it('gives a rejoining user the rest of a trial set by an admin, although their plan has ended', async () => {
    const choir = {communityId: 'sample-choir'}
    await saveCard()
    await buy('choir-singer', choir)
    const override = `stripe/subscriptions/freeTrialOverrides/sample-choir/${visitor}`
    const freeTrialEnd = Date.now() + 60 * DAY
    world.database.write({[override]: {freeTrialEnd, freeTrialNumDays: 0}})
    leaveGroup(world.database, 'sample-choir', visitor)
    const subscriptionsPath = 'stripe/subscriptions/byGroup/sample-choir'
    world.database.write({
      [`${subscriptionsPath}/${visitor}/currentPeriodEndTimestamp`]: Date.now(),
    })
    processDueMemberships(world)
    await call('members-joinCommunity', choir)
    expect(read(`stripe/subscriptions/membershipStatus/sample-choir/${visitor}`)).toMatchObject({
      currentPeriodEndTimestamp: freeTrialEnd,
      status: 'trialing',
    })
  })

  it('charges the agreed initiation fee after the trial', async () => {
    await saveCard()
    const plan = 'stripe/subscriptions/groupSettings/sample-choir/membershipPlans/choir-singer'
    const fee = `${plan}/firstIntervalAdjustment/amountInCents`
    world.database.write({[fee]: 500})
    await buy('choir-singer', {communityId: 'sample-choir'})
    world.database.write({[fee]: 90_000})
    processDueMemberships(world, Date.now() + 15 * DAY)
    expect(payments()).toMatchObject([{amountInCents: 1700}])
  })

  it.each([
    ['none if an admin assigned the plan', ['moved'], 0],
    ['none if an admin assigned the plan and the user confirmed it', ['moved', 'confirmed'], 0],
    ['the agreed one if the user chose the plan', ['confirmed', 'raised'], 500],
    [
      'the agreed one if the user requested the plan',
      ['asked', 'raised', 'moved', 'confirmed'],
      500,
    ],
    [
      'none if the user restores a subscription with an assigned plan',
      ['canceled', 'moved', 'restored'],
      0,
    ],
  ])('initiation fee after a free trial: %s', async (_, steps, fee) => {
    await saveCard()
    const communityId = 'sample-choir'
    await buy('choir-singer', {communityId})
    const subscriptionPath = `stripe/subscriptions/byGroup/${communityId}/${visitor}`
    const {currentPeriodEndTimestamp, id: subscriptionId} = read<Subscription>(subscriptionPath)!
    const tierId = 'choir-soloist'
    const plan = `stripe/subscriptions/groupSettings/${communityId}/membershipPlans/${tierId}`
    const setFee = (cents: number) =>
      world.database.write({[`${plan}/firstIntervalAdjustment/amountInCents`]: cents})
    setFee(500)
    const setPlan = (list: string) =>
      world.database.write({[`stripe/subscriptions/${list}/${communityId}/${visitor}`]: tierId})
    const actions: Record<string, () => unknown> = {
      asked: () => setPlan('membershipPlanRequests'),
      canceled: () => call('stripe-cancelSubscription', {subscriptionId}),
      confirmed: () =>
        call('stripe-changeSubscriptionPrice', {communityId, subscriptionId, tierId}),
      moved: () => setPlan('membershipPlanAssignments'),
      raised: () => setFee(900),
      restored: () => call('stripe-restoreSubscription', {subscriptionId, tierId}),
    }
    for (const step of steps) await actions[step]?.()
    processDueMemberships(world, currentPeriodEndTimestamp)
    const price = read<number>(`${plan}/price/amountInCents`) ?? 0
    expect(payments().map(one => one.amountInCents)).toEqual([price + fee])
  })

  it.each([
    ['another group’s plan', 'choir-singer', {}, 'doesn’t sell'],
    ['a hidden plan', 'choir-founder', {communityId: 'sample-choir'}, 'assign'],
    ['a plan that requires approval', 'choir-reduced', {communityId: 'sample-choir'}, 'assign'],
  ])('refuses %s', async (_, planId, data, reason) => {
    await saveCard()
    await expect(buy(planId, data)).rejects.toThrow(reason)
    expect(payments()).toEqual([])
  })

  it('sells a hidden plan to a user it is assigned to', async () => {
    await saveCard()
    const assignment = `stripe/subscriptions/membershipPlanAssignments/sample-choir/${visitor}`
    world.database.write({[assignment]: 'choir-founder'})
    expect(await buy('choir-founder', {communityId: 'sample-choir'})).toMatchObject({ok: true})
  })

  it('sells a hidden plan to a user who joined with an admin’s link to it', async () => {
    await saveCard()
    const choir = 'sample-choir'
    const invite = (userId: string) => ({
      communityId: choir,
      membership: {membershipTierId: 'choir-founder'},
      owner: {userId},
      type: 'copy',
    })
    world.database.write({
      'invites/personal/from-leader': invite('sample-leader'),
      'invites/personal/from-member': invite('sample-supporter'),
    })
    await call('members-joinCommunity', {communityId: choir, inviteId: 'from-member'})
    await expect(buy('choir-founder', {communityId: choir})).rejects.toThrow('assign')
    await call('members-joinCommunity', {communityId: choir, inviteId: 'from-leader'})
    expect(read(`stripe/users/${visitor}/invitedPlanIds/${choir}`)).toBe('choir-founder')
    expect(await buy('choir-founder', {communityId: choir})).toMatchObject({ok: true})
  })

  it('keeps the plan of a leader’s link after the user left, but not after a leader removed or banned them', async () => {
    const inviteId = 'plan-link'
    const owner = {userId: read(`communities/${group}/ownerId`)}
    const membership = {membershipTierId: monthly}
    world.database.write({
      [`invites/personal/${inviteId}`]: {communityId: group, membership, owner, type: 'copy'},
    })
    const offer = `stripe/users/${visitor}/invitedPlanIds/${group}`
    const readOffer = () => read(offer)
    await call('invites-acceptInvite', {inviteId})
    for (const isRemoved of [false, true]) {
      joinGroup(world.database, group, visitor)
      leaveGroup(world.database, group, visitor, {isRemoved})
      expect(readOffer()).toBe(isRemoved ? null : monthly)
    }
    await call('invites-acceptInvite', {inviteId})
    expect(readOffer()).toBeNull()
    // Banned before they joined.
    world.database.write({[offer]: monthly})
    banMember(world, group, visitor)
    expect(readOffer()).toBeNull()
  })

  it('refuses a paid plan without a card, and a second plan', async () => {
    await expect(buy()).rejects.toThrow('card')
    await saveCard()
    await buy()
    await expect(buy(yearly)).rejects.toThrow('already')
  })

  it('lets only invited users join without paying if a membership is required', async () => {
    await expect(call('members-joinCommunity', {communityId: group})).rejects.toThrow('membership')
    const invite = {communityId: group, owner: {userId: read(`communities/${group}/ownerId`)}}
    world.database.write({
      'invites/personal/link': {...invite, type: 'share'},
      'invites/personal/own': {...invite, type: 'personal'},
      [`userSettings/${visitor}/personalInviteIds/own`]: true,
    })
    const accept = (inviteId: string) =>
      call('members-joinCommunity', {communityId: group, inviteId})
    await expect(accept('link')).rejects.toThrow('membership')
    await accept('own')
    expect([isMember(), status()]).toEqual([true, undefined])
    await call('members-joinCommunity', {communityId: 'sample-choir'})
    expect(read(`stripe/subscriptions/membershipStatus/sample-choir/${visitor}/status`)).toBe(
      'trialing',
    )
  })
})

it('gives members the badge of their current plan', async () => {
  const choir = 'sample-choir'
  const badges = () => read(`communityMembers/${choir}/${visitor}/badges`)
  await saveCard()
  await buy('choir-singer', {communityId: choir})
  expect(badges()).toEqual({'choir-singer': {createdAt: expect.any(Number)}})
  const {id: subscriptionId} = read<Subscription>(
    `stripe/subscriptions/byGroup/${choir}/${visitor}`,
  )!
  await call('stripe-changeSubscriptionPrice', {
    communityId: choir,
    subscriptionId,
    tierId: 'choir-soloist',
  })
  expect(badges()).toEqual({'choir-soloist': {createdAt: expect.any(Number)}})
})

describe('a membership', () => {
  beforeEach(async () => {
    await saveCard()
    await buy()
  })
  const change = (tierId: string, data: object = {}) =>
    call('stripe-changeSubscriptionPrice', {
      communityId: group,
      subscriptionId: subscription().id,
      tierId,
      ...data,
    })

  it('upgrades immediately, and charges the difference once', async () => {
    await change(allHours)
    await change(allHours)
    expect(subscription().priceId).toBe(allHours)
    expect(payments().map(one => one.amountInCents)).toEqual([2400, 1550])
  })

  it('changes the plan only if the user saw the current terms', async () => {
    const {currentPeriodEndTimestamp, priceId: currentPriceId} = subscription()
    const shown = {billingStartsAt: 0, currentPeriodEndTimestamp, currentPriceId}
    const refusal = {details: {reason: 'price-changed'}}
    // "Confirm change" costs nothing today.
    const confirmed = {...shown, billingStartsAt: currentPeriodEndTimestamp}
    await expect(change(allHours, confirmed)).rejects.toMatchObject(refusal)
    const formerPeriod = {...shown, currentPeriodEndTimestamp: Date.now()}
    await expect(change(allHours, formerPeriod)).rejects.toMatchObject(refusal)
    expect(payments()).toHaveLength(1)
    await change(allHours, shown)
    expect(payments()).toHaveLength(2)
  })

  it('costs nothing after a free plan until a trial set by an admin ends', async () => {
    const price = `stripe/subscriptions/groupSettings/${group}/membershipPlans/${monthly}/price`
    const end = Date.now() + 30 * DAY
    const override = `stripe/subscriptions/freeTrialOverrides/${group}/${visitor}`
    world.database.write({[`${override}/freeTrialEnd`]: end, [`${price}/amountInCents`]: 0})
    await change(allHours, {billingStartsAt: end})
    expect(payments()).toHaveLength(1)
    processDueMemberships(world, end)
    expect(payments().map(one => one.amountInCents)).toEqual([2400, 5450])
  })

  it.each([
    ['a free plan', `${monthly}/price/amountInCents`, 0, 1, -1500],
    ['a plan with shorter periods', `${allHours}/price/intervalCount`, 3, 3, 1600],
  ])(
    'starts a new period today when upgrading from %s',
    async (_, field, value, months, credit) => {
      const plans = `stripe/subscriptions/groupSettings/${group}/membershipPlans`
      const end = `stripe/subscriptions/byGroup/${group}/${visitor}/currentPeriodEndTimestamp`
      world.database.write({[`${plans}/${field}`]: value})
      // Renewed ten days ago: about two thirds of that month are left.
      world.database.write({[end]: Date.now() - 10 * DAY})
      processDueMemberships(world)
      await change(allHours)
      expect(Math.abs(3950 - credit - payments().at(-1)!.amountInCents)).toBeLessThan(100)
      const nextDay = subscription().currentPeriodEndTimestamp
      expect(Math.round((nextDay - Date.now()) / (30 * DAY))).toBe(months)
      processDueMemberships(world, nextDay)
      expect(subscription().currentPeriodStartTimestamp).toBe(nextDay)
    },
  )

  it('changes the billing interval with the next period, unless that is undone', async () => {
    await change(yearly)
    expect(subscription()).toMatchObject({nextPeriodPriceId: yearly, priceId: monthly})
    await call('stripe-cancelSubscriptionSchedule', {subscriptionId: subscription().id})
    expect(subscription().nextPeriodPriceId).toBeUndefined()
    await change(yearly)
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect(subscription().priceId).toBe(yearly)
    expect(payments().map(one => one.amountInCents)).toEqual([2400, 24000])
  })

  it('stays unchanged if the card is declined during an upgrade', async () => {
    await saveCard('failsLater')
    await expect(change(allHours)).rejects.toThrow('refused')
    expect([subscription().priceId, debts(), payments().length]).toEqual([monthly, [], 1])
  })

  it('continues after a cancellation until the end of its period, and can be restored before', async () => {
    const cancel = () => call('stripe-cancelSubscription', {subscriptionId: subscription().id})
    await cancel()
    expect(status()).toBe('canceled_user')
    const restored = {subscriptionId: subscription().id}
    const withOtherPlan = {...restored, tierId: yearly}
    await expect(call('stripe-restoreSubscription', withOtherPlan)).rejects.toThrow(
      'price of the plan has changed',
    )
    await call('stripe-restoreSubscription', restored)
    expect(status()).toBe('active')
    await cancel()
    await change(monthly)
    expect(status()).toBe('active')
    await cancel()
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([status(), payments().length]).toEqual(['canceled_unpaid', 1])
  })

  it('is past due after a declined renewal, and ends two weeks later', async () => {
    await saveCard('failsLater')
    world.database.write({[`userSettings/${visitor}/email`]: 'noor@example.com'})
    const end = subscription().currentPeriodEndTimestamp
    processDueMemberships(world, end)
    expect([status(), debts().length]).toEqual(['past_due', 1])
    for (const days of [15, 16]) processDueMemberships(world, end + days * DAY)
    expect([status(), debts()]).toEqual(['past_due_unpaid', []])
    expect(printed.filter(line => /Noor.*membership has ended/.test(line))).toHaveLength(1)
    remindOfDues(world, group, visitor)
    expect(printed.filter(line => line.startsWith('E-mail'))).toEqual([
      expect.stringContaining('Your payment didn’t go through'),
      expect.stringContaining('Your membership has ended'),
    ])
  })

  it.each([
    ['e-mailed', 'gets no push notifications', {notifications: 'blocked'}, 1],
    ['only pushed', 'gets push notifications', {notifications: 'granted'}, 0],
  ])(
    'is %s to a user who has turned e-mails off and %s, when its payment fails',
    async (_, _who, permissions, count) => {
      await saveCard('failsLater')
      world.database.write({
        [`userDevices/${visitor}`]: {phone: {notificationToken: 'token', permissions}},
        [`userSettings/${visitor}/email`]: 'noor@example.com',
        [`userSettings/${visitor}/notificationSettings/emailsAll`]: false,
      })
      processDueMemberships(world, subscription().currentPeriodEndTimestamp)
      expect(printed.filter(line => line.startsWith('E-mail'))).toHaveLength(count)
    },
  )

  it('is followed by a trial that an admin set while it was past due', async () => {
    await saveCard('failsLater')
    const end = subscription().currentPeriodEndTimestamp
    processDueMemberships(world, end)
    const override = `stripe/subscriptions/freeTrialOverrides/${group}/${visitor}`
    world.database.write({[override]: {freeTrialEnd: end + 60 * DAY, freeTrialNumDays: 0}})
    processDueMemberships(world, end + 15 * DAY)
    expect([status(), debts()]).toEqual(['trialing', []])
    processDueMemberships(world, end + 61 * DAY)
    expect([status(), payments().length]).toEqual(['trial_expired', 1])
  })

  it('notifies the user if another card is declined, and keeps the date of the debt', async () => {
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    const path = `stripe/incompletePayments/${visitor}/${debts()[0]}/timestampPayment`
    world.database.write({[path]: 1})
    await saveCard('failsLater')
    expect(read(path)).toBe(1)
    expect(printed.filter(line => /Noor.*payment didn’t go through/.test(line))).toHaveLength(2)
  })

  it('stays past due when it is canceled and restored', async () => {
    await saveCard('failsLater')
    const {currentPeriodEndTimestamp, id: subscriptionId} = subscription()
    processDueMemberships(world, currentPeriodEndTimestamp)
    await call('stripe-cancelSubscription', {subscriptionId})
    await call('stripe-restoreSubscription', {subscriptionId})
    expect([status(), debts().length]).toEqual(['past_due', 1])
  })

  it('is paid as soon as a new card is saved, unless the payment is disputed', async () => {
    await saveCard('failsLater')
    const end = subscription().currentPeriodEndTimestamp
    processDueMemberships(world, end)
    expect(printed.join()).toContain('Update your payment info')
    const [paymentId] = debts()
    await call('stripe-saveDisputedPayment', {paymentId, rationale: 'Why?'})
    // Nobody else learns of the dispute.
    expect(printed.at(-1)).toMatch(/^E-mail.*Dispute.*Why\?$/)
    await saveCard()
    expect([status(), payments().length]).toEqual(['past_due', 1])
    world.database.write({disputes: null})
    // The user checked in to an event in the meantime.
    remindOfDues(world, group, visitor)
    await saveCard()
    await saveCard()
    expect([status(), debts(), payments().length]).toEqual(['active', [], 2])
    expect(read(`inbox/notifications/${visitor}/membership_${group}`)).toBeNull()
    expect(subscription().currentPeriodStartTimestamp).toBe(end)
  })

  it('continues when its debt is paid, and charges once', async () => {
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    const [paymentId] = debts()
    await expect(call('stripe-processIncompletePayment', {paymentId})).rejects.toThrow('refused')
    // Saving a card doesn't pay disputed debts.
    await call('stripe-saveDisputedPayment', {paymentId, rationale: 'Why?'})
    await saveCard()
    await call('stripe-processIncompletePayment', {paymentId})
    await call('stripe-processIncompletePayment', {paymentId})
    expect([status(), debts(), payments().length]).toEqual(['active', [], 2])
  })

  it('is renewed even if records of other members are invalid', () => {
    const countIntents = () => findIntents(world.database, () => true).length
    const others = [`${group}/sample-neighbour-11`, 'sample-tea/sample-neighbour-18']
    const changes = others.map(other => [
      `stripe/subscriptions/byGroup/${other}/currentPeriodEndTimestamp`,
      Date.now() + 0.5,
    ])
    world.database.write(Object.fromEntries(changes))
    const end = subscription().currentPeriodEndTimestamp
    const former = countIntents()
    expect(() => processDueMemberships(world, end, 1)).toThrow('Non-integer')
    expect(countIntents()).toBe(former + 1)
    expect(() => processDueMemberships(world, end)).toThrow('2 items failed')
    expect(payments()).toHaveLength(2)
  })

  it('is renewed with the card that paid its debt', async () => {
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    const [paymentId] = debts()
    const [debt] = findIntents(world.database, one => one.purpose?.paymentId === paymentId)
    // The payment sheet confirms the payment with the provider, without a call to the back end.
    confirmIntent(world.database, debt!, {paymentMethodId: addCard('accepted').id})
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([status(), debts(), payments().length]).toEqual(['active', [], 3])
  })

  it('owes nothing during an exemption, and isn’t past due after it', async () => {
    world.database.write(exemptRole)
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    world.database.write({[holdsRole]: true})
    await saveCard()
    expect([status(), debts(), payments().length]).toEqual(['paused', [], 1])
    expect(printed.join()).not.toContain('again')
    world.database.write({[holdsRole]: null})
    expect(status()).toBe('active')
    expect(printed.join()).toMatch(
      /From \w+ \d+, \d+ on you pay for the plan “.+” again: CHF\s\d+ a month/,
    )
    const notificationPath = `inbox/notifications/${visitor}/membership_${group}`
    expect(read(notificationPath)).not.toBeNull()
    await call('stripe-cancelSubscription', {subscriptionId: subscription().id})
    expect(read(notificationPath)).toBeNull()
  })

  it.each([
    [
      'asks users to choose a plan if they had canceled',
      true,
      'canceled_unpaid',
      'Choose a plan to continue',
    ],
    ['notifies users of the next charge if they had not', false, 'active', 'you pay for the plan'],
  ])('%s, when an exemption ends', async (_, isCanceled, after, expectedText) => {
    const subscriptionId = subscription().id
    if (isCanceled) await call('stripe-cancelSubscription', {subscriptionId})
    world.database.write({...exemptRole, [holdsRole]: true})
    const later = subscription().currentPeriodEndTimestamp + 40 * DAY
    const clock = jest.spyOn(Date, 'now').mockReturnValue(later)
    world.database.write({[holdsRole]: null})
    processDueMemberships(world)
    const readNotification = () => read(`inbox/notifications/${visitor}/membership_${group}/body`)
    expect([status(), readNotification()]).toEqual([after, expect.stringContaining(expectedText)])
    world.database.write({[holdsRole]: true})
    clock.mockRestore()
    expect([readNotification(), payments().length]).toEqual([null, 1])
  })

  it('leaves users exempt if their former plan now includes the role that a leader gave them', async () => {
    await call('stripe-cancelSubscription', {subscriptionId: subscription().id})
    world.database.write({...exemptRole, [holdsRole]: true})
    const later = subscription().currentPeriodEndTimestamp + DAY
    const clock = jest.spyOn(Date, 'now').mockReturnValue(later)
    const updates = {roleIds: ['spared']}
    const change = {communityId: group, planId: monthly, type: 'membershipPlan', updates}
    await call('api-update', change, 'sample-neighbour-25')
    clock.mockRestore()
    expect([read(holdsRole), status()]).toEqual([true, 'paused'])
    expect(printed.join()).not.toContain('no longer exempt')
  })

  it('doesn’t charge for exempt days, and starts no paid period before the next charge', async () => {
    world.database.write({...exemptRole, [holdsRole]: true})
    const later = subscription().currentPeriodEndTimestamp + DAY
    const clock = jest.spyOn(Date, 'now').mockReturnValue(later)
    world.database.write({[holdsRole]: null})
    // There is no paid period to credit, so the full price is charged on the announced day.
    await change(allHours)
    expect(payments()).toHaveLength(1)
    processDueMemberships(world, later + 3 * DAY)
    clock.mockRestore()
    expect(payments().map(one => one.amountInCents)).toEqual([2400, 3950])
  })

  it('doesn’t charge immediately if the trial ended during an exemption', async () => {
    const trial = {...subscription(), status: 'trialing'}
    world.database.write({
      ...exemptRole,
      [`stripe/subscriptions/byGroup/${group}/${visitor}`]: trial,
    })
    world.database.write({[holdsRole]: true})
    const later = trial.currentPeriodEndTimestamp + 40 * DAY
    const clock = jest.spyOn(Date, 'now').mockReturnValue(later)
    world.database.write({[holdsRole]: null})
    processDueMemberships(world)
    clock.mockRestore()
    expect([payments().length, debts()]).toEqual([1, []])
    expect(subscription().currentPeriodEndTimestamp).toBeGreaterThan(later + DAY)
  })

  it('owes the price of the new plan after a change', async () => {
    await change(yearly)
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    const plans = () => [status(), subscription().priceId, subscription().nextPeriodPriceId]
    expect(plans()).toEqual(['past_due', yearly, undefined])
    await saveCard()
    expect(plans()).toEqual(['active', yearly, undefined])
  })

  it('keeps a scheduled cancellation or plan change after a late payment', async () => {
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    const assignment = `stripe/subscriptions/membershipPlanAssignments/${group}/${visitor}`
    world.database.write({[assignment]: yearly})
    await saveCard()
    expect([status(), subscription().nextPeriodPriceId]).toEqual(['active', yearly])

    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    await call('stripe-cancelSubscription', {subscriptionId: subscription().id})
    await saveCard()
    expect([status(), payments().length]).toEqual(['canceled_user', 3])
  })

  it('adds no fee to a plan that an admin assigned while another fee was past due', async () => {
    const plans = `stripe/subscriptions/groupSettings/${group}/membershipPlans`
    world.database.write({
      [`${plans}/${monthly}/firstIntervalAdjustment`]: {amountInCents: 500},
      [`${plans}/${monthly}/price/amountInCents`]: 0,
      [`stripe/subscriptions/byGroup/${group}/${visitor}`]: {
        ...subscription(),
        initiationFees: {[monthly]: 500},
        status: 'trialing',
      },
    })
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect(status()).toBe('past_due')
    const assignment = `stripe/subscriptions/membershipPlanAssignments/${group}/${visitor}`
    world.database.write({[assignment]: allHours})
    await saveCard()
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect(payments().map(one => one.amountInCents)).toEqual([2400, 500, 3950])
  })

  it('is canceled when the user leaves, and isn’t renewed after rejoining', async () => {
    leaveGroup(world.database, group, visitor)
    await call('members-joinCommunity', {communityId: group})
    expect([status(), subscription().cancelAtPeriodEnd]).toEqual(['canceled_user', true])
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([status(), payments().length]).toEqual(['canceled_unpaid', 1])
  })

  it('owes nothing after leaving while past due', async () => {
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    leaveGroup(world.database, group, visitor)
    await saveCard()
    expect([status(), debts(), payments().length]).toEqual(['canceled_unpaid', [], 1])
  })

  it('can’t be restored to a deleted plan', async () => {
    const subscriptionId = subscription().id
    await call('stripe-cancelSubscription', {subscriptionId})
    const plan = `stripe/subscriptions/groupSettings/${group}/membershipPlans/${monthly}`
    world.database.write({[`${plan}/active`]: false})
    await expect(call('stripe-restoreSubscription', {subscriptionId})).rejects.toThrow('no longer')
    await change(yearly)
    await expect(call('stripe-cancelSubscriptionSchedule', {subscriptionId})).rejects.toThrow(
      'no longer',
    )
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect(subscription().priceId).toBe(yearly)
  })

  it('lets the user rejoin during the paid period', async () => {
    const roles = {
      [`stripe/subscriptions/groupSettings/${group}/membershipPlans/${monthly}/roleIds`]: {
        r1: true,
      },
    }
    const role = {communityId: group, id: 'r1', name: 'Key holders', order: 9, roleType: 'custom'}
    world.database.write({...roles, [`communityRoles/${group}/r1`]: role})
    leaveGroup(world.database, group, visitor)
    await call('members-joinCommunity', {communityId: group})
    expect(read(`communityRoleMembers/${group}/r1/${visitor}`)).toBe(true)
    leaveGroup(world.database, group, visitor)
    await change(allHours)
    expect([isMember(), payments().length]).toEqual([true, 2])
  })

  it('removes the roles of its plan when it ends, except those that an admin gave or offered', async () => {
    const roleOf = (roleId: string) => `communityRoleMembers/${group}/${roleId}/${visitor}`
    const plans = `stripe/subscriptions/groupSettings/${group}/membershipPlans`
    const role = {communityId: group, name: 'Key holders', order: 9, roleType: 'custom'}
    world.database.write({
      [`${plans}/${allHours}/roleIds`]: {
        accepted: true,
        brought: true,
        given: true,
        returned: true,
      },
      [`communityRoles/${group}/accepted`]: {...role, id: 'accepted'},
      [`communityRoles/${group}/brought`]: {...role, id: 'brought'},
      [`communityRoles/${group}/given`]: {...role, id: 'given'},
      [`communityRoles/${group}/returned`]: {...role, id: 'returned'},
      [roleOf('given')]: true,
    })
    await change(allHours)
    // An admin takes this role away, and gives it back.
    for (const value of [null, true]) world.database.write({[roleOf('returned')]: value})
    const [owner = ''] = Object.keys(read<object>(`communityProfiles/${group}/leadUserIds`) ?? {})
    const invite = {communityId: group, owner: {userId: owner}, roleId: 'accepted', type: 'role'}
    world.database.write({'invites/personal/link': {...invite, creationTimestamp: Date.now()}})
    await call('members-joinCommunity', {communityId: group, inviteId: 'link'})
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([read(roleOf('brought')), read(roleOf('given'))]).toEqual([true, true])
    await call('stripe-cancelSubscription', {subscriptionId: subscription().id})
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([read(roleOf('brought')), read(roleOf('given'))]).toEqual([null, true])
    expect([read(roleOf('accepted')), read(roleOf('returned'))]).toEqual([true, true])
  })

  it('doesn’t let a banned user rejoin', async () => {
    const [leaderId = ''] = Object.keys(
      read<object>(`communityProfiles/${group}/leadUserIds`) ?? {},
    )
    await call('members-banMember', {communityId: group, memberId: visitor}, leaderId)
    for (const tierId of [monthly, allHours]) await expect(change(tierId)).rejects.toThrow('banned')
    await expect(buy()).rejects.toThrow('banned')
    expect([isMember(), payments().length]).toEqual([false, 1])
  })

  it('can’t be canceled by another user', async () => {
    const {id} = subscription()
    await expect(
      call('stripe-cancelSubscription', {subscriptionId: id}, 'sample-member'),
    ).rejects.toThrow('no such')
  })
})

it.each([
  ['monthly', monthly, Date.UTC(2027, 0, 31, 9), '2027-02-28 2027-03-31 2027-04-30 2027-05-31'],
  ['yearly', yearly, Date.UTC(2028, 1, 29, 9), '2029-02-28 2030-02-28 2031-02-28 2032-02-29'],
])('renews a %s plan on the day of its purchase', async (_, planId, day, days) => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(day)
  await saveCard()
  await buy(planId)
  clock.mockRestore()
  const ends = [subscription().currentPeriodEndTimestamp]
  while (ends.length < 4) {
    processDueMemberships(world, ends.at(-1))
    ends.push(subscription().currentPeriodEndTimestamp)
  }
  expect(ends.map(end => new Date(end).toISOString().slice(0, 10)).join(' ')).toBe(days)
})

it.each([
  ['is banned', 'members-banMember'],
  ['deletes their account', 'user-deleteAccount'],
])('cancels a purchase that waits for the bank when the user %s', async (_, name) => {
  const [leaderId = ''] = Object.keys(read<object>(`communityProfiles/${group}/leadUserIds`) ?? {})
  await saveCard('asksAlways')
  await buy()
  const [intent] = findIntents(world.database, one => one.status === 'requires_action')
  if (name === 'user-deleteAccount') await call(name, {})
  else await call(name, {communityId: group, memberId: visitor}, leaderId)
  const [canceled] = findIntents(world.database, one => one.id === intent?.id)
  authenticateIntent(world.database, canceled!, true)
  expect([isMember(), payments()]).toEqual([false, []])
})

it('moves the end of a current trial when an admin changes it', () => {
  joinGroup(world.database, 'sample-choir', visitor)
  const end = Date.now() + 40 * DAY
  const path = `stripe/subscriptions/freeTrialOverrides/sample-choir/${visitor}`
  world.database.write({[path]: {freeTrialEnd: end, freeTrialNumDays: 0}})
  expect(read(`stripe/users/${visitor}/freeTrialOverrides/sample-choir/freeTrialEnd`)).toBe(end)
  expect(
    read(`stripe/subscriptions/membershipStatus/sample-choir/${visitor}/currentPeriodEndTimestamp`),
  ).toBe(end)
})

it('notifies users once when their trial ends without a plan', () => {
  joinGroup(world.database, 'sample-choir', visitor)
  for (const days of [15, 16]) processDueMemberships(world, Date.now() + days * DAY)
  expect(printed.filter(line => /Noor.*trial has ended/.test(line))).toHaveLength(1)
})

it('refuses payments between a test account and a live one', async () => {
  await saveCard()
  const accountId = read<string>(`stripe/communityToAccountMap/${group}`)
  const mode = `stripe/accounts/${accountId}/testMode`
  world.database.write({[mode]: null})
  await expect(buy()).rejects.toMatchObject({details: {reason: 'test-mode'}})
  world.database.write({[mode]: true})
  await buy()
  expect(payments()).toHaveLength(1)
})

it('doesn’t charge a removed card', async () => {
  await saveCard()
  await buy()
  world.database.write({[`stripe/users/${visitor}/paymentMethod`]: null})
  processDueMemberships(world, subscription().currentPeriodEndTimestamp)
  expect([status(), payments().length]).toEqual(['past_due', 1])
})
