import {DAY} from '../durations.ts'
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
const saveCard = async (behaviour: CardBehaviour = 'accepted') => {
  const {setupIntentClientSecret} = (await call('stripe-createSetupIntent', {})) as Record<
    string,
    string
  >
  const [intent] = findIntents(world.database, one => one.secret === setupIntentClientSecret)
  const {id} = createPaymentMethod(world.database, {
    behaviour,
    brand: 'visa',
    country: 'US',
    expiresMonth: 1,
    expiresYear: 2040,
    last4: '4242',
  })
  const confirmed = confirmIntent(world.database, intent!, {paymentMethodId: id})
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

describe('a group that approves newcomers', () => {
  const assignment = `stripe/subscriptions/membershipPlanAssignments/${group}/${visitor}`
  const closeDoor = () =>
    world.database.write({[`communityProfiles/${group}/newMemberApprovalPolicy`]: 'manual'})

  it('lets nobody back in with a plan that they were given before a leader removed them', async () => {
    joinGroup(world.database, group, visitor)
    closeDoor()
    world.database.write({[assignment]: monthly})
    await saveCard()
    leaveGroup(world.database, group, visitor)
    await expect(buy()).rejects.toThrow('approves')
  })

  it('lets nobody in by what their bank was asked about last month', async () => {
    await saveCard('asksAlways')
    await buy()
    const [asked] = findIntents(world.database, one => one.status === 'requires_action')
    closeDoor()
    processDueMemberships(world, Date.now() + 30 * DAY)
    const [forgotten] = findIntents(world.database, one => one.id === asked?.id)
    authenticateIntent(world.database, forgotten!, true)
    expect(isMember()).toBe(false)
  })

  it('lets nobody in with an old bill', async () => {
    await saveCard('failsLater')
    joinGroup(world.database, group, visitor)
    await buy()
    const [beforeRemoval] = debts()
    leaveGroup(world.database, group, visitor)
    await buy()
    const [afterRemoval] = debts()
    closeDoor()
    const pay = (paymentId = '') => call('stripe-processIncompletePayment', {paymentId})
    await expect(pay(beforeRemoval)).rejects.toThrow('Nothing is owed')
    await expect(pay(afterRemoval)).rejects.toThrow('approves')
    expect(isMember()).toBe(false)
  })
})

describe('a purchase that is paid late', () => {
  const leaderId = () => Object.keys(read(`communityProfiles/${group}/leadUserIds`) ?? {})[0] ?? ''
  const invite = async () => {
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
    const [asked] = findIntents(world.database, one => one.status === 'requires_action')
    return () => authenticateIntent(world.database, asked!, true)
  }
  const roles = () => Object.keys(read<object>(`communityRoleMembers/${group}/r1`) ?? {})

  it('brings the role of its invitation', async () => {
    const pay = await invite()
    pay()
    expect([isMember(), roles()]).toEqual([true, [visitor]])
  })

  it('brings no role that the group has deleted since', async () => {
    const pay = await invite()
    world.database.write({[`communityRoles/${group}/r1`]: null})
    pay()
    expect([isMember(), roles()]).toEqual([true, []])
  })

  it('is given back where the invitation is gone, and the door closed', async () => {
    const pay = await invite()
    world.database.write({
      [`communityProfiles/${group}/newMemberApprovalPolicy`]: 'manual',
      'invites/personal/own': null,
    })
    pay()
    expect([isMember(), roles(), status()]).toEqual([false, [], undefined])
    expect(payments().map(one => one.amountInCents)).toEqual([2400, -2400])
    expect(printed.join()).toContain('didn’t begin, so $24.00 was refunded')
  })
})

describe('buying a membership', () => {
  it('charges once, lets the visitor in and tells both sides, in one step', async () => {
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
    const news = read<{type: string}>(`inbox/notifications/${leaderId}/member_${group}_${visitor}`)
    expect(news?.type).toBe('Members_NewMember')
  })

  it('bills two who buy at the same moment each by themselves', async () => {
    await saveCard()
    const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now())
    const other = 'sample-supporter'
    await Promise.all([
      buy(),
      call('stripe-createSubscription', {communityId: group, priceId: monthly}, other),
    ])
    clock.mockRestore()
    const held = read<Subscription>(`stripe/subscriptions/byGroup/${group}/${other}`)
    expect(held?.status).toBe('active')
    expect(held?.id).not.toBe(subscription().id)
  })

  it('adds the initiation fee to the first payment alone', async () => {
    await saveCard()
    await buy(allHours)
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect(payments().map(one => one.amountInCents)).toEqual([5450, 3950])
  })

  it('waits for the bank, and asks again for the same payment', async () => {
    await saveCard('asksAlways')
    const answer = await buy()
    expect(answer).toMatchObject({ok: false, status: 'incomplete'})
    expect(await buy()).toEqual(answer)
    expect([isMember(), status(), payments()]).toEqual([false, undefined, []])

    const [intent] = findIntents(world.database, one => one.status === 'requires_action')
    authenticateIntent(world.database, intent!, true)
    expect([isMember(), status(), payments().length]).toEqual([true, 'active', 1])
  })

  it('charges the card that was chosen since the bank asked about another', async () => {
    await saveCard('asksAlways')
    await buy()
    await saveCard()
    expect(await buy()).toEqual({ok: true, status: 'active'})
    expect(findIntents(world.database, one => one.status === 'requires_action')).toEqual([])
    expect(payments()).toHaveLength(1)
  })

  it('leaves a refused charge to be paid, until a new purchase takes its place', async () => {
    await saveCard('failsLater')
    expect(await buy()).toEqual({ok: false, status: 'incomplete'})
    expect([isMember(), debts().length]).toEqual([false, 1])
    await saveCard()
    expect(await buy()).toMatchObject({ok: true})
    expect([debts(), payments().length]).toEqual([[], 1])
  })

  it.each([
    ['initiation fee', {initiationFeeInCents: 0}],
    ['price', {amountInCents: 950}],
    ['price for such a time', {interval: 'year'}],
  ])('charges no %s but the one that was shown', async (_, other) => {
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

  it('charges nobody who read of free days that a leader has ended since', async () => {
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

  it.each([
    ['gets free days', `stripe/subscriptions/freeTrialOverrides/${group}/${visitor}/freeTrialEnd`],
    [
      'reads of another fee',
      `stripe/subscriptions/groupSettings/${group}/membershipPlans/${monthly}/firstIntervalAdjustment/amountInCents`,
    ],
  ])('ends with the bank’s question when its buyer %s', async (_, path) => {
    await saveCard('asksAlways')
    await buy()
    world.database.write({[path]: Date.now() + 30 * DAY})
    const [asked] = findIntents(world.database, one => one.purpose?.userId === visitor)
    authenticateIntent(world.database, asked!, true)
    expect([asked?.status, payments(), isMember()]).toEqual(['canceled', [], false])
  })

  it('settles what is owed once, and the membership begins', async () => {
    await saveCard('failsLater')
    await buy()
    const [paymentId] = debts()
    await expect(call('stripe-processIncompletePayment', {paymentId})).rejects.toThrow('refused')
    await saveCard()
    await call('stripe-processIncompletePayment', {paymentId})
    await call('stripe-processIncompletePayment', {paymentId})
    expect([status(), debts(), payments().length]).toEqual(['active', [], 1])
  })

  it('charges nothing while the free trial runs, and then once', async () => {
    await saveCard()
    const choir = {communityId: 'sample-choir', priceId: 'choir-singer'}
    expect(await call('stripe-createSubscription', choir)).toEqual({ok: true, status: 'trialing'})
    expect(payments()).toEqual([])
    processDueMemberships(world, Date.now() + 15 * DAY)
    processDueMemberships(world, Date.now() + 15 * DAY)
    expect(payments()).toMatchObject([{amountInCents: 1200}])
  })

  it('gives one free trial, also to whoever leaves and comes back', async () => {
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

  it('ends a free trial with a leader’s word, also in the checkout', async () => {
    await saveCard()
    await call('members-joinCommunity', {communityId: 'sample-choir'})
    const override = `stripe/subscriptions/freeTrialOverrides/sample-choir/${visitor}`
    world.database.write({[override]: {freeTrialEnd: Date.now() - 1000, freeTrialNumDays: 0}})
    await buy('choir-singer', {communityId: 'sample-choir'})
    expect(payments()).toMatchObject([{amountInCents: 1200}])
  })

  it('lets whoever comes back use the free days that a leader gave, though their plan has ended', async () => {
    const choir = {communityId: 'sample-choir'}
    await saveCard()
    await buy('choir-singer', choir)
    const override = `stripe/subscriptions/freeTrialOverrides/sample-choir/${visitor}`
    const freeTrialEnd = Date.now() + 60 * DAY
    world.database.write({[override]: {freeTrialEnd, freeTrialNumDays: 0}})
    leaveGroup(world.database, 'sample-choir', visitor)
    const held = 'stripe/subscriptions/byGroup/sample-choir'
    world.database.write({[`${held}/${visitor}/currentPeriodEndTimestamp`]: Date.now()})
    processDueMemberships(world)
    await call('members-joinCommunity', choir)
    expect(read(`stripe/subscriptions/membershipStatus/sample-choir/${visitor}`)).toMatchObject({
      currentPeriodEndTimestamp: freeTrialEnd,
      status: 'trialing',
    })
  })

  it('charges the initiation fee that was agreed on, though a trial lies between', async () => {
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
    ['nothing to whom a leader moves', ['moved'], 0],
    ['nothing to whom a leader moves, once they confirm it', ['moved', 'confirmed'], 0],
    ['what they read to who chose the plan', ['confirmed', 'raised'], 500],
    ['what they read to who asked for the plan', ['asked', 'raised', 'moved', 'confirmed'], 500],
    ['nothing to who restores it on a leader’s plan', ['canceled', 'moved', 'restored'], 0],
  ])('adds, after a free trial, as initiation fee %s', async (_, steps, fee) => {
    await saveCard()
    const communityId = 'sample-choir'
    await buy('choir-singer', {communityId})
    const held = `stripe/subscriptions/byGroup/${communityId}/${visitor}`
    const {currentPeriodEndTimestamp, id: subscriptionId} = read<Subscription>(held)!
    const tierId = 'choir-soloist'
    const plan = `stripe/subscriptions/groupSettings/${communityId}/membershipPlans/${tierId}`
    const setFee = (cents: number) =>
      world.database.write({[`${plan}/firstIntervalAdjustment/amountInCents`]: cents})
    setFee(500)
    const point = (list: string) =>
      world.database.write({[`stripe/subscriptions/${list}/${communityId}/${visitor}`]: tierId})
    const happenings: Record<string, () => unknown> = {
      asked: () => point('membershipPlanRequests'),
      canceled: () => call('stripe-cancelSubscription', {subscriptionId}),
      confirmed: () =>
        call('stripe-changeSubscriptionPrice', {communityId, subscriptionId, tierId}),
      moved: () => point('membershipPlanAssignments'),
      raised: () => setFee(900),
      restored: () => call('stripe-restoreSubscription', {subscriptionId, tierId}),
    }
    for (const step of steps) await happenings[step]?.()
    processDueMemberships(world, currentPeriodEndTimestamp)
    const price = read<number>(`${plan}/price/amountInCents`) ?? 0
    expect(payments().map(one => one.amountInCents)).toEqual([price + fee])
  })

  it.each([
    ['another group’s plan', 'choir-singer', {}, 'doesn’t sell'],
    ['a hidden plan', 'choir-founder', {communityId: 'sample-choir'}, 'assign'],
    ['a plan that takes an approval', 'choir-reduced', {communityId: 'sample-choir'}, 'assign'],
  ])('refuses %s', async (_, planId, data, reason) => {
    await saveCard()
    await expect(buy(planId, data)).rejects.toThrow(reason)
    expect(payments()).toEqual([])
  })

  it('sells a hidden plan to whom an admin assigned it', async () => {
    await saveCard()
    const assignment = `stripe/subscriptions/membershipPlanAssignments/sample-choir/${visitor}`
    world.database.write({[assignment]: 'choir-founder'})
    expect(await buy('choir-founder', {communityId: 'sample-choir'})).toMatchObject({ok: true})
  })

  it('sells a hidden plan to whoever came by a leader’s link to it', async () => {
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

  it('refuses a paid plan without a card, and a second one beside the first', async () => {
    await expect(buy()).rejects.toThrow('card')
    await saveCard()
    await buy()
    await expect(buy(yearly)).rejects.toThrow('already')
  })

  it('lets nobody in uninvited and for free where a membership is due', async () => {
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

it('marks its members with the badge of their plan, for as long as they have it', async () => {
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

  it('changes to a dearer plan at once, for the difference and only once', async () => {
    await change(allHours)
    await change(allHours)
    expect(subscription().priceId).toBe(allHours)
    expect(payments().map(one => one.amountInCents)).toEqual([2400, 1550])
  })

  it('changes only from what was shown beside the new plan', async () => {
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

  it('that was free costs nothing more before the end of the free days that a leader gave', async () => {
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
    ['a free one', `${monthly}/price/amountInCents`, 0, 1, -1500],
    ['one of shorter periods', `${allHours}/price/intervalCount`, 3, 3, 1600],
  ])(
    'counts the periods of a dearer plan after %s from today',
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

  it('changes to another rhythm with the next period, unless that is taken back', async () => {
    await change(yearly)
    expect(subscription()).toMatchObject({nextPeriodPriceId: yearly, priceId: monthly})
    await call('stripe-cancelSubscriptionSchedule', {subscriptionId: subscription().id})
    expect(subscription().nextPeriodPriceId).toBeUndefined()
    await change(yearly)
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect(subscription().priceId).toBe(yearly)
    expect(payments().map(one => one.amountInCents)).toEqual([2400, 24000])
  })

  it('stays as it is when the card refuses the upgrade', async () => {
    await saveCard('failsLater')
    await expect(change(allHours)).rejects.toThrow('refused')
    expect([subscription().priceId, debts(), payments().length]).toEqual([monthly, [], 1])
  })

  it('runs on after a cancellation, ends with its period, and can be restored before', async () => {
    const cancel = () => call('stripe-cancelSubscription', {subscriptionId: subscription().id})
    await cancel()
    expect(status()).toBe('canceled_user')
    const restored = {subscriptionId: subscription().id}
    const withAnother = {...restored, tierId: yearly}
    await expect(call('stripe-restoreSubscription', withAnother)).rejects.toThrow('another price')
    await call('stripe-restoreSubscription', restored)
    expect(status()).toBe('active')
    await cancel()
    await change(monthly)
    expect(status()).toBe('active')
    await cancel()
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([status(), payments().length]).toEqual(['canceled_unpaid', 1])
  })

  it('is overdue after a refused renewal, and over two weeks later', async () => {
    await saveCard('failsLater')
    const end = subscription().currentPeriodEndTimestamp
    processDueMemberships(world, end)
    expect([status(), debts().length]).toEqual(['past_due', 1])
    for (const days of [15, 16]) processDueMemberships(world, end + days * DAY)
    expect([status(), debts()]).toEqual(['past_due_unpaid', []])
    expect(printed.filter(line => /Noor.*membership has ended/.test(line))).toHaveLength(1)
  })

  it('that was never paid is followed by the free days that a leader gave meanwhile', async () => {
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

  it('owes since the same day, however many cards are refused', async () => {
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    const path = `stripe/incompletePayments/${visitor}/${debts()[0]}/timestampPayment`
    world.database.write({[path]: 1})
    await saveCard('failsLater')
    expect(read(path)).toBe(1)
  })

  it('stays overdue when its holder cancels, and thinks better of it', async () => {
    await saveCard('failsLater')
    const {currentPeriodEndTimestamp, id: subscriptionId} = subscription()
    processDueMemberships(world, currentPeriodEndTimestamp)
    await call('stripe-cancelSubscription', {subscriptionId})
    await call('stripe-restoreSubscription', {subscriptionId})
    expect([status(), debts().length]).toEqual(['past_due', 1])
  })

  it('is overdue no more once there is a card that pays, unless the payment is disputed', async () => {
    await saveCard('failsLater')
    const end = subscription().currentPeriodEndTimestamp
    processDueMemberships(world, end)
    expect(printed.join()).toContain('Update your payment info')
    const [paymentId] = debts()
    await call('stripe-saveDisputedPayment', {paymentId, rationale: 'Why?'})
    await saveCard()
    expect([status(), payments().length]).toEqual(['past_due', 1])
    world.database.write({disputes: null})
    // They came to an event meanwhile.
    remindOfDues(world, group, visitor)
    await saveCard()
    await saveCard()
    expect([status(), debts(), payments().length]).toEqual(['active', [], 2])
    expect(read(`inbox/notifications/${visitor}/membership_${group}`)).toBeNull()
    expect(subscription().currentPeriodStartTimestamp).toBe(end)
  })

  it('owes nothing while an exempt role spares its holder, and is not overdue afterwards', async () => {
    const holdsRole = `communityRoleMembers/${group}/spared/${visitor}`
    const benefits = {paidMembershipExempt: true}
    world.database.write({[`communityRoles/${group}/spared`]: {benefits, id: 'spared', order: 9}})
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    world.database.write({[holdsRole]: true})
    await saveCard()
    expect([status(), debts(), payments().length]).toEqual(['paused', [], 1])
    expect(printed.join()).not.toContain('again')
    world.database.write({[holdsRole]: null})
    expect(status()).toBe('active')
    expect(printed.join()).toMatch(
      /From \w+ \d+, \d+ on you pay for the plan “.+” again: \$\d+ a month/,
    )
    const news = `inbox/notifications/${visitor}/membership_${group}`
    expect(read(news)).not.toBeNull()
    await call('stripe-cancelSubscription', {subscriptionId: subscription().id})
    expect(read(news)).toBeNull()
  })

  it.each([
    ['has to choose a plan who had canceled', true, 'canceled_unpaid', 'Choose a plan to continue'],
    ['pays again who had not', false, 'active', 'you pay for the plan'],
  ])('%s, and hears so once no role spares them', async (_, isCanceled, after, told) => {
    const subscriptionId = subscription().id
    if (isCanceled) await call('stripe-cancelSubscription', {subscriptionId})
    const holdsRole = `communityRoleMembers/${group}/spared/${visitor}`
    const benefits = {paidMembershipExempt: true}
    world.database.write({
      [`communityRoles/${group}/spared`]: {benefits, id: 'spared', order: 9},
      [holdsRole]: true,
    })
    const later = subscription().currentPeriodEndTimestamp + 40 * DAY
    const clock = jest.spyOn(Date, 'now').mockReturnValue(later)
    world.database.write({[holdsRole]: null})
    processDueMemberships(world)
    const news = () => read(`inbox/notifications/${visitor}/membership_${group}/body`)
    expect([status(), news()]).toEqual([after, expect.stringContaining(told)])
    world.database.write({[holdsRole]: true})
    clock.mockRestore()
    expect([news(), payments().length]).toEqual([null, 1])
  })

  it('gives exempt days away, and no period after them', async () => {
    const holdsRole = `communityRoleMembers/${group}/spared/${visitor}`
    const benefits = {paidMembershipExempt: true}
    world.database.write({
      [`communityRoles/${group}/spared`]: {benefits, id: 'spared', order: 9},
      [holdsRole]: true,
    })
    const later = subscription().currentPeriodEndTimestamp + DAY
    const clock = jest.spyOn(Date, 'now').mockReturnValue(later)
    world.database.write({[holdsRole]: null})
    // Nothing is paid that an upgrade could make good: it is paid whole, on the day that was told.
    await change(allHours)
    expect(payments()).toHaveLength(1)
    processDueMemberships(world, later + 3 * DAY)
    clock.mockRestore()
    expect(payments().map(one => one.amountInCents)).toEqual([2400, 3950])
  })

  it('charges nobody at once whose trial ended while their role spared them', async () => {
    const holdsRole = `communityRoleMembers/${group}/spared/${visitor}`
    const benefits = {paidMembershipExempt: true}
    const trial = {...subscription(), status: 'trialing'}
    world.database.write({
      [`communityRoles/${group}/spared`]: {benefits, id: 'spared', order: 9},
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

  it('owes for the plan that it has changed to', async () => {
    await change(yearly)
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    const plans = () => [status(), subscription().priceId, subscription().nextPeriodPriceId]
    expect(plans()).toEqual(['past_due', yearly, undefined])
    await saveCard()
    expect(plans()).toEqual(['active', yearly, undefined])
  })

  it('ends or changes after a late payment as was settled before it', async () => {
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

  it('adds no fee to the plan that a leader chose while a free plan’s own fee was owed', async () => {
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

  it('is canceled by leaving, and charged again only if its holder wants that', async () => {
    leaveGroup(world.database, group, visitor)
    await call('members-joinCommunity', {communityId: group})
    expect([status(), subscription().cancelAtPeriodEnd]).toEqual(['canceled_user', true])
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([status(), payments().length]).toEqual(['canceled_unpaid', 1])
  })

  it('owes nothing more after leaving while a payment is due', async () => {
    await saveCard('failsLater')
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    leaveGroup(world.database, group, visitor)
    await saveCard()
    expect([status(), debts(), payments().length]).toEqual(['canceled_unpaid', [], 1])
  })

  it('never goes on with a plan that was deleted', async () => {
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

  it('lets its holder come back for the time that is paid, by the same door', async () => {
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

  it('takes the roles along that it brought, and none that an admin had given', async () => {
    const roleOf = (roleId: string) => `communityRoleMembers/${group}/${roleId}/${visitor}`
    const plans = `stripe/subscriptions/groupSettings/${group}/membershipPlans`
    const role = {communityId: group, name: 'Key holders', order: 9, roleType: 'custom'}
    world.database.write({
      [`${plans}/${allHours}/roleIds`]: {brought: true, given: true},
      [`communityRoles/${group}/brought`]: {...role, id: 'brought'},
      [`communityRoles/${group}/given`]: {...role, id: 'given'},
      [roleOf('given')]: true,
    })
    await change(allHours)
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([read(roleOf('brought')), read(roleOf('given'))]).toEqual([true, true])
    await call('stripe-cancelSubscription', {subscriptionId: subscription().id})
    processDueMemberships(world, subscription().currentPeriodEndTimestamp)
    expect([read(roleOf('brought')), read(roleOf('given'))]).toEqual([null, true])
  })

  it('brings nobody back who was banned', async () => {
    const [leaderId = ''] = Object.keys(
      read<object>(`communityProfiles/${group}/leadUserIds`) ?? {},
    )
    await call('members-banMember', {communityId: group, memberId: visitor}, leaderId)
    for (const tierId of [monthly, allHours]) await expect(change(tierId)).rejects.toThrow('banned')
    await expect(buy()).rejects.toThrow('banned')
    expect([isMember(), payments().length]).toEqual([false, 1])
  })

  it('is nobody else’s to cancel', async () => {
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

it('ends a purchase with a ban, also when the bank has been asked already', async () => {
  const [leaderId = ''] = Object.keys(read<object>(`communityProfiles/${group}/leadUserIds`) ?? {})
  await saveCard('asksAlways')
  await buy()
  const [intent] = findIntents(world.database, one => one.status === 'requires_action')
  await call('members-banMember', {communityId: group, memberId: visitor}, leaderId)
  const [canceled] = findIntents(world.database, one => one.id === intent?.id)
  authenticateIntent(world.database, canceled!, true)
  expect([isMember(), payments()]).toEqual([false, []])
})

it('moves a running trial to the day that an admin names', () => {
  joinGroup(world.database, 'sample-choir', visitor)
  const end = Date.now() + 40 * DAY
  const path = `stripe/subscriptions/freeTrialOverrides/sample-choir/${visitor}`
  world.database.write({[path]: {freeTrialEnd: end, freeTrialNumDays: 0}})
  expect(read(`stripe/users/${visitor}/freeTrialOverrides/sample-choir/freeTrialEnd`)).toBe(end)
  expect(
    read(`stripe/subscriptions/membershipStatus/sample-choir/${visitor}/currentPeriodEndTimestamp`),
  ).toBe(end)
})

it('tells whose trial ends without a plan, once', () => {
  joinGroup(world.database, 'sample-choir', visitor)
  for (const days of [15, 16]) processDueMemberships(world, Date.now() + days * DAY)
  expect(printed.filter(line => /Noor.*trial has ended/.test(line))).toHaveLength(1)
})

it('takes no play money for a real account', async () => {
  await saveCard()
  const accountId = read<string>(`stripe/communityToAccountMap/${group}`)
  const mode = `stripe/accounts/${accountId}/testMode`
  world.database.write({[mode]: null})
  await expect(buy()).rejects.toMatchObject({details: {reason: 'test-mode'}})
  world.database.write({[mode]: true})
  await buy()
  expect(payments()).toHaveLength(1)
})

it('charges no card that its owner has removed', async () => {
  await saveCard()
  await buy()
  world.database.write({[`stripe/users/${visitor}/paymentMethod`]: null})
  processDueMemberships(world, subscription().currentPeriodEndTimestamp)
  expect([status(), payments().length]).toEqual(['past_due', 1])
})
