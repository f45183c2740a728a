import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import type {World} from '../World.ts'
import {endForgottenPurchases} from './buyMembership.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {
  cancelDebts,
  chargeSavedCard,
  forgetDebt,
  isPaid,
  purposeOf,
  recordDebt,
  recordPayment,
} from './charges.ts'
import {
  changeRoles,
  closePlanRequest,
  firstDayPath,
  holdPlan,
  isLive,
  readAgreedFee,
  readPlan,
  readSubscription,
  standingPath,
  subscriptionsPath,
  writeSubscription,
} from './memberships.ts'
import {productOfGroup, readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Subscription} from './paymentRecords.ts'
import {addPeriods} from './periods.ts'
import {changedIntents, confirmIntent, findIntents} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'

/** For how long a missed payment leaves the membership as it is. */
const grace = 14 * DAY

/** What was settled for the time after a payment holds, however late that comes. */
const keepPlans = ({cancelAtPeriodEnd, nextPeriodPriceId}: Subscription, paidPlanId: string) => ({
  cancelAtPeriodEnd,
  nextPeriodPriceId: nextPeriodPriceId === paidPlanId ? undefined : nextPeriodPriceId,
})

const toSubscription = (
  purpose: MembershipPurpose,
  status: Subscription['status'],
): Subscription => ({
  currentPeriodEndTimestamp: purpose.periodEnd,
  currentPeriodStartTimestamp: purpose.periodStart,
  id: purpose.subscriptionId,
  priceId: purpose.planId,
  productId: productOfGroup(purpose.communityId),
  source: purpose.source,
  status,
})

/** What the provider reports of a membership's payment. Told twice, it changes nothing more. */
function followPayment(world: World, intent: Intent, purpose: MembershipPurpose) {
  const {database} = world
  const {communityId: groupId, kind, roleId, subscriptionId, userId} = purpose
  const pending = `${subscriptionsPath}/byUser/${userId}/${subscriptionId}`
  if (isPaid(database, purpose)) return
  if (intent.status === 'succeeded') {
    const plan = readPlan(database, groupId, purpose.planId)
    // A first payment may come days after the purchase was begun: its time counts from now.
    const isLate = kind === 'start' && plan
    const now = Date.now()
    const period = isLate && {periodEnd: addPeriods(now, 1, plan), periodStart: now}
    const held = readSubscription(database, groupId, userId)
    const beginsAnew = kind === 'upgrade' && held?.currentPeriodEndTimestamp !== purpose.periodEnd
    const subscription = {
      ...toSubscription({...purpose, ...period}, 'active'),
      ...(kind === 'renewal' && held && keepPlans(held, purpose.planId)),
    }
    holdPlan(database, groupId, userId, subscription, {
      ...recordPayment(database, intent, purpose),
      // Whoever chose a plan asks for no other; a renewal answers nobody's request.
      ...(kind !== 'renewal' && closePlanRequest(groupId, userId)),
      ...(beginsAnew && {[firstDayPath(subscriptionId)]: null}),
      ...(roleId && {[`communityRoleMembers/${groupId}/${roleId}/${userId}`]: true}),
    })
  } else if (intent.status === 'canceled') {
    database.write({...forgetDebt(database, purpose), ...(kind === 'start' && {[pending]: null})})
  } else if (kind === 'start' && (intent.error || intent.status === 'requires_action')) {
    // Begun, and not a membership before it is paid.
    database.write({
      ...(intent.error && recordDebt(database, intent, purpose)),
      [pending]: toSubscription(purpose, 'incomplete'),
    })
  } else if (kind === 'renewal' && intent.error) {
    const held = readSubscription(database, groupId, userId)
    // What is owed is the plan of the new period, be it another than before.
    const overdue = held && {
      ...held,
      ...keepPlans(held, purpose.planId),
      currentPeriodEndTimestamp: purpose.periodEnd,
      currentPeriodStartTimestamp: purpose.periodStart,
      priceId: purpose.planId,
      status: 'past_due' as const,
    }
    database.write({
      ...recordDebt(database, intent, purpose),
      ...(overdue && {
        ...writeSubscription(groupId, userId, overdue, 'past_due'),
        ...changeRoles(database, groupId, userId, {from: held.priceId, to: overdue.priceId}),
      }),
    })
    if (held?.status !== 'past_due') tellOfDebt(world, groupId, userId)
  }
}

const tellOfDebt = (world: World, groupId: string, userId: string) => {
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    body: [
      'Your payment didn’t go through. Update your payment info to continue your membership.',
      'お支払いが完了しませんでした。メンバーシップを続けるには、お支払い情報を更新してください。',
    ],
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: ZorviLinks.MyAccount_Payments(),
    inboxId: `membership_${groupId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    notificationType: 'Membership_PastDue',
    title: communityName,
    userIds: [userId],
  })
}

export function followMembershipPayments(world: World, paths: readonly (readonly string[])[]) {
  for (const intent of changedIntents(world.database, paths)) {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    if (purpose) followPayment(world, intent, purpose)
  }
}

/** A renewal that the last card refused is paid as soon as there is a new one, unless it is disputed. */
export function payOverdue(database: Database, userId: string, paymentMethodId: string) {
  const isOverdue = (intent: Intent) => {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    return (
      intent.status === 'requires_payment_method' &&
      purpose?.kind === 'renewal' &&
      purpose.userId === userId &&
      database.read(`disputes/${userId}/${purpose.paymentId}`) === null
    )
  }
  for (const intent of findIntents(database, isOverdue)) {
    confirmIntent(database, intent, {offSession: true, paymentMethodId})
  }
}

/** The membership is over: the roles that it brought go with it, and so does what was owed. */
function endMembership(
  database: Database,
  groupId: string,
  userId: string,
  subscription: Subscription,
  status: 'canceled' | 'unpaid',
) {
  cancelDebts(database, subscription.id)
  const isVoluntary = readPaymentSettings(database, groupId).membershipType === 'supporting'
  database.write({
    ...writeSubscription(
      groupId,
      userId,
      {...subscription, status},
      status === 'canceled' ? 'canceled_unpaid' : 'past_due_unpaid',
    ),
    // Who supports a group no more is a member like all others, who owes nothing and may begin again.
    ...(isVoluntary && {[standingPath(groupId, userId)]: null}),
    ...changeRoles(database, groupId, userId, {from: subscription.priceId}),
  })
}

/** Whoever leaves keeps what is paid, should they come back, and pays nothing more unasked. */
export function cancelWithLeaving(database: Database, groupId: string, userId: string) {
  const held = readSubscription(database, groupId, userId)
  if (!isLive(held)) return
  if (held.status === 'past_due') {
    endMembership(database, groupId, userId, held, 'canceled')
    return
  }
  // A plan without a price of its own goes on for nothing.
  const costs = Boolean(readPlan(database, groupId, held.priceId)?.price?.amountInCents)
  const subscription = {
    ...held,
    cancelAtPeriodEnd: costs || held.cancelAtPeriodEnd,
    nextPeriodPriceId: undefined,
  }
  const status = subscription.cancelAtPeriodEnd ? 'canceled_user' : 'active'
  database.write(writeSubscription(groupId, userId, subscription, status))
}

function renewMembership(
  database: Database,
  groupId: string,
  userId: string,
  subscription: Subscription,
  now: number,
) {
  const planId = subscription.nextPeriodPriceId || subscription.priceId
  const plan = readPlan(database, groupId, planId)
  if (!plan?.active) return endMembership(database, groupId, userId, subscription, 'canceled')
  const isFirst = subscription.status === 'trialing'
  const firstDayOf = firstDayPath(subscription.id)
  const isNewPlan = planId !== subscription.priceId
  const end = subscription.currentPeriodEndTimestamp
  const firstDay = isFirst || isNewPlan ? end : (database.read<number>(firstDayOf) ?? end)
  // A back end that slept for months asks for the present period alone.
  let count = 1
  while (addPeriods(firstDay, count, plan) <= now) count += 1
  const period = {
    periodEnd: addPeriods(firstDay, count, plan),
    periodStart: addPeriods(firstDay, count - 1, plan),
  }
  database.write({[firstDayOf]: firstDay})
  // Whom an admin moved during the trial never agreed to the other plan's initiation fee.
  const isMoved = isNewPlan && readAssignedPlanId(database, groupId, userId) === planId
  const fee = isFirst && !isMoved ? readAgreedFee(database, subscription.id, plan) : 0
  const amount = (plan.price?.amountInCents ?? 0) + fee
  const purpose = {
    ...period,
    communityId: groupId,
    kind: 'renewal' as const,
    planId,
    source: subscription.source,
    subscriptionId: subscription.id,
    type: 'groupMembership' as const,
    userId,
  }
  if (amount === 0) {
    holdPlan(database, groupId, userId, toSubscription({...purpose, paymentId: ''}, 'active'))
  } else {
    const currency = plan.price?.currency ?? 'usd'
    chargeSavedCard<MembershipPurpose>(database, {...purpose, amount, currency, offSession: true})
  }
  return undefined
}

/**
 * Brings all memberships up to the given time: trials end, periods are renewed or lapse. Where no more
 * than so many are dealt with at once, the next run goes on.
 */
export function settleMemberships(database: Database, now = Date.now(), most = Infinity) {
  endForgottenPurchases(database, now)
  let count = 0
  const groups =
    database.read<Record<string, Record<string, Subscription>>>(`${subscriptionsPath}/byGroup`) ??
    {}
  for (const [groupId, subscriptions] of Object.entries(groups)) {
    for (const [userId, subscription] of Object.entries(subscriptions)) {
      if (!isLive(subscription) || subscription.paused) continue
      const {currentPeriodEndTimestamp: end, currentPeriodStartTimestamp: start} = subscription
      const isOverdue = subscription.status === 'past_due'
      if (isOverdue ? start + grace > now : end > now) continue
      if (count === most) return
      count += 1
      const isLeaving = subscription.cancelAtPeriodEnd || !findMember(database, groupId, userId)
      if (isLeaving) endMembership(database, groupId, userId, subscription, 'canceled')
      else if (isOverdue) endMembership(database, groupId, userId, subscription, 'unpaid')
      else renewMembership(database, groupId, userId, subscription, now)
    }
  }

  const statuses =
    database.read<Record<string, Record<string, MembershipStatus>>>(
      `${subscriptionsPath}/membershipStatus`,
    ) ?? {}
  const changes: Record<string, unknown> = {}
  for (const [groupId, members] of Object.entries(statuses)) {
    for (const [userId, {currentPeriodEndTimestamp = 0, status}] of Object.entries(members)) {
      if (status !== 'trialing' || currentPeriodEndTimestamp > now) continue
      const path = `${subscriptionsPath}/membershipStatus/${groupId}/${userId}`
      changes[`${path}/status`] = 'trial_expired'
      changes[`${path}/timestampLastUpdate`] = now
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}
