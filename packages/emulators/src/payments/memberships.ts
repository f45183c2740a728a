import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {joinGroup} from '../records/groups.ts'
import {changeMember, findMember, isAdminRole, readRoles} from '../records/membership.ts'
import {
  chargeSavedCard,
  forgetDebt,
  isPaid,
  purposeOf,
  recordDebt,
  recordPayment,
} from './charges.ts'
import type {Purpose} from './charges.ts'
import {productOfGroup, readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from './paymentRecords.ts'
import {addPeriods} from './periods.ts'
import {cancelIntent, changedIntents, findIntents} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'

type MembershipPurpose = Purpose & {
  /** "upgrade" changes the plan in the middle of a period that is paid. */
  kind: 'renewal' | 'start' | 'upgrade'
  periodEnd: number
  periodStart: number
  planId: string
  /** a role that an invite brings along */
  roleId?: string
  source: string
  subscriptionId: string
  type: 'groupMembership'
}

const root = 'stripe/subscriptions'
/** For how long a missed payment leaves the membership as it is. */
const grace = 14 * DAY

export const readPlan = (database: Database, groupId: string, planId: string): Plan | undefined =>
  readPaymentSettings(database, groupId).membershipPlans?.[planId]

/** The person's subscription in a group; one that has ended stays readable. */
export const readSubscription = (database: Database, groupId: string, userId: string) =>
  database.read<Subscription>(`${root}/byGroup/${groupId}/${userId}`)

export const isLive = (subscription: Subscription | null): subscription is Subscription =>
  subscription !== null && !['canceled', 'incomplete', 'unpaid'].includes(subscription.status)

/** The roles that a plan brings. Who leads the group is no matter of money, whatever the plan says. */
export const readPlanRoleIds = (database: Database, groupId: string, plan: Plan | undefined) =>
  readRoles(database, groupId).flatMap(role =>
    plan?.roleIds?.[role.id] && !isAdminRole(role) ? role.id : [],
  )

/** The roles that the plans bring: those of the old one go, those of the new one come. */
const changeRoles = (
  database: Database,
  groupId: string,
  userId: string,
  {from, to}: {from?: string; to?: string},
) => {
  const path = (roleId: string) => `communityRoleMembers/${groupId}/${roleId}/${userId}`
  const rolesOf = (planId: string | undefined) =>
    readPlanRoleIds(database, groupId, planId ? readPlan(database, groupId, planId) : undefined)
  const lost = rolesOf(from)
  const gained = rolesOf(to)
  return Object.fromEntries([
    ...lost.map(roleId => [path(roleId), null]),
    ...gained.map(roleId => [path(roleId), true]),
  ])
}

/** What a plan marks its members with: the group sees who supports it, and since when. */
function changeBadge(
  database: Database,
  groupId: string,
  userId: string,
  {from = '', to = ''}: {from?: string; to?: string},
) {
  const lost = readPlan(database, groupId, from)?.badgeId
  const gained = readPlan(database, groupId, to)?.badgeId
  const member = findMember(database, groupId, userId)
  if (!member || lost === gained) return
  changeMember(database, groupId, userId, {
    ...(lost && {[`badges/${lost}`]: null}),
    ...(gained && {[`badges/${gained}/createdAt`]: Date.now()}),
  })
}

/** A subscription stands in the lists of the person and of the group, and in the status beside them. */
export const writeSubscription = (
  groupId: string,
  userId: string,
  subscription: Subscription,
  status: MembershipStatus['status'],
) => ({
  [`${root}/byGroup/${groupId}/${userId}`]: subscription,
  [`${root}/byUser/${userId}/${subscription.id}`]: subscription,
  [`${root}/membershipStatus/${groupId}/${userId}`]: {
    currentPeriodEndTimestamp: subscription.currentPeriodEndTimestamp,
    currentPeriodStartTimestamp: subscription.currentPeriodStartTimestamp,
    priceId: subscription.priceId,
    status,
    timestampLastUpdate: Date.now(),
  },
})

/** Lets somebody in, with what a membership brings that was paid before they left. */
export function enterGroup(
  database: Database,
  groupId: string,
  userId: string,
  {changes, isWelcomed}: {changes?: Record<string, unknown>; isWelcomed?: boolean} = {},
) {
  const held = readSubscription(database, groupId, userId)
  const isBack = isLive(held) && !findMember(database, groupId, userId)
  const plans = {to: isBack ? held.priceId : undefined}
  const brought = changeRoles(database, groupId, userId, plans)
  const member = joinGroup(database, groupId, userId, {
    changes: {...brought, ...changes},
    isWelcomed,
  })
  changeBadge(database, groupId, userId, plans)
  return member
}

/** A member begins or goes on with a plan, in one step with everything that comes with it. */
function holdPlan(
  database: Database,
  groupId: string,
  userId: string,
  subscription: Subscription,
  others: Record<string, unknown> = {},
) {
  const former = readSubscription(database, groupId, userId)
  if (former?.id === subscription.id && !findMember(database, groupId, userId)) {
    // Whoever has left since pays for their time, and comes back by the door alone.
    database.write({...writeSubscription(groupId, userId, subscription, 'active'), ...others})
    return
  }
  const plans = {from: isLive(former) ? former.priceId : undefined, to: subscription.priceId}
  const changes = {
    ...writeSubscription(groupId, userId, subscription, 'active'),
    ...changeRoles(database, groupId, userId, plans),
    ...(former &&
      former.id !== subscription.id && {[`${root}/byUser/${userId}/${former.id}`]: null}),
    [`${root}/membershipPlanRequests/${groupId}/${userId}`]: null,
    // An admin's word is kept: from now on the member may choose among all plans again.
    ...(readAssignedPlanId(database, groupId, userId) === subscription.priceId && {
      [`${root}/membershipPlanAssignments/${groupId}/${userId}`]: null,
    }),
    ...others,
  }
  joinGroup(database, groupId, userId, {changes})
  changeBadge(database, groupId, userId, plans)
}

/** Purchases that were begun and never paid. */
const findOpenPurchases = (database: Database, groupId: string, userId: string) =>
  findIntents(database, intent => {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    return (
      purpose?.kind === 'start' &&
      purpose.communityId === groupId &&
      purpose.userId === userId &&
      (intent.status === 'requires_action' || intent.status === 'requires_payment_method')
    )
  })

export function cancelPurchases(database: Database, groupId: string, userId: string) {
  for (const intent of findOpenPurchases(database, groupId, userId)) cancelIntent(database, intent)
}

/** The back end's answer to a purchase; without `ok` the secret leads to what the bank still asks. */
export type PurchaseAnswer = {ok: boolean; paymentIntentClientSecret?: string; status: string}

export function buyMembership(
  database: Database,
  {
    groupId,
    plan,
    roleId,
    source,
    trialEnd,
    userId,
  }: {
    groupId: string
    plan: Plan
    roleId?: string
    source: string
    trialEnd: number
    userId: string
  },
): PurchaseAnswer {
  for (const intent of findOpenPurchases(database, groupId, userId)) {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    if (intent.status === 'requires_action' && purpose?.planId === plan.id) {
      return {ok: false, paymentIntentClientSecret: intent.secret, status: 'incomplete'}
    }
    cancelIntent(database, intent)
  }

  const now = Date.now()
  const id = `sub_${groupId}_${now.toString(36)}`
  const {amountInCents: price = 0, currency = 'usd'} = plan.price ?? {}
  const amount = price + (plan.firstIntervalAdjustment?.amountInCents ?? 0)
  const isTrial = amount > 0 && trialEnd > now
  if (isTrial || amount === 0) {
    const subscription: Subscription = {
      currentPeriodEndTimestamp: isTrial ? trialEnd : addPeriods(now, 1, plan),
      currentPeriodStartTimestamp: now,
      id,
      priceId: plan.id,
      productId: productOfGroup(groupId),
      source,
      status: isTrial ? 'trialing' : 'active',
    }
    holdPlan(database, groupId, userId, subscription, {
      ...(roleId && {[`communityRoleMembers/${groupId}/${roleId}/${userId}`]: true}),
    })
    return {ok: true, status: subscription.status}
  }

  const intent = chargeSavedCard<MembershipPurpose>(database, {
    amount,
    communityId: groupId,
    currency,
    kind: 'start',
    offSession: false,
    periodEnd: addPeriods(now, 1, plan),
    periodStart: now,
    planId: plan.id,
    roleId,
    source,
    subscriptionId: id,
    type: 'groupMembership',
    userId,
  })
  if (intent.status === 'succeeded') return {ok: true, status: 'active'}
  return intent.status === 'requires_action'
    ? {ok: false, paymentIntentClientSecret: intent.secret, status: 'incomplete'}
    : {ok: false, status: 'incomplete'}
}

/** Charges the difference for what is left of the period. Answers whether the card was accepted. */
export function upgradeMembership(
  database: Database,
  {
    groupId,
    plan,
    subscription,
    userId,
  }: {groupId: string; plan: Plan; subscription: Subscription; userId: string},
) {
  const former = readPlan(database, groupId, subscription.priceId)
  const formerPrice = former?.price?.amountInCents ?? 0
  const now = Date.now()
  const {currentPeriodEndTimestamp: end, currentPeriodStartTimestamp: start} = subscription
  const isTrial = subscription.status === 'trialing'
  // Who paid nothing so far begins a period of their own.
  const isFirstPayment = formerPrice === 0 && !isTrial
  const left = isFirstPayment ? 1 : Math.max(0, Math.min(1, (end - now) / (end - start)))
  const price = plan.price?.amountInCents ?? 0
  const fee = isFirstPayment ? (plan.firstIntervalAdjustment?.amountInCents ?? 0) : 0
  const amount = isTrial ? 0 : Math.round((price - formerPrice) * left) + fee
  const period = isFirstPayment
    ? {periodEnd: addPeriods(now, 1, plan), periodStart: now}
    : {periodEnd: end, periodStart: start}
  if (amount <= 0) {
    holdPlan(database, groupId, userId, {
      ...subscription,
      cancelAtPeriodEnd: false,
      nextPeriodPriceId: undefined,
      priceId: plan.id,
      source: 'user',
    })
    return true
  }
  const intent = chargeSavedCard<MembershipPurpose>(database, {
    ...period,
    amount,
    communityId: groupId,
    currency: plan.price?.currency ?? 'usd',
    kind: 'upgrade',
    // The app reads nothing but success or failure here, so there is no way to ask the bank.
    offSession: true,
    planId: plan.id,
    source: 'user',
    subscriptionId: subscription.id,
    type: 'groupMembership',
    userId,
  })
  if (intent.status !== 'succeeded') cancelIntent(database, intent)
  return intent.status === 'succeeded'
}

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
function followPayment(database: Database, intent: Intent, purpose: MembershipPurpose) {
  const {communityId: groupId, kind, roleId, subscriptionId, userId} = purpose
  const pending = `${root}/byUser/${userId}/${subscriptionId}`
  if (isPaid(database, purpose)) return
  if (intent.status === 'succeeded') {
    const plan = readPlan(database, groupId, purpose.planId)
    // A first payment may come days after the purchase was begun: its time counts from now.
    const isLate = kind === 'start' && plan
    const now = Date.now()
    const period = isLate && {periodEnd: addPeriods(now, 1, plan), periodStart: now}
    holdPlan(database, groupId, userId, toSubscription({...purpose, ...period}, 'active'), {
      ...recordPayment(database, intent, purpose),
      ...(roleId && {[`communityRoleMembers/${groupId}/${roleId}/${userId}`]: true}),
    })
  } else if (intent.status === 'canceled') {
    database.write({...forgetDebt(purpose), ...(kind === 'start' && {[pending]: null})})
  } else if (kind === 'start' && (intent.error || intent.status === 'requires_action')) {
    // Begun, and not a membership before it is paid.
    database.write({
      ...(intent.error && recordDebt(database, intent, purpose)),
      [pending]: toSubscription(purpose, 'incomplete'),
    })
  } else if (kind === 'renewal' && intent.error) {
    const held = readSubscription(database, groupId, userId)
    const overdue = held && {
      ...held,
      currentPeriodEndTimestamp: purpose.periodEnd,
      currentPeriodStartTimestamp: purpose.periodStart,
      status: 'past_due' as const,
    }
    database.write({
      ...recordDebt(database, intent, purpose),
      ...(overdue && writeSubscription(groupId, userId, overdue, 'past_due')),
    })
  }
}

export function followMembershipPayments(
  database: Database,
  paths: readonly (readonly string[])[],
) {
  for (const intent of changedIntents(database, paths)) {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    if (purpose) followPayment(database, intent, purpose)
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
  const isOwed = (intent: Intent) =>
    intent.status === 'requires_payment_method' &&
    intent.purpose?.subscriptionId === subscription.id
  for (const intent of findIntents(database, isOwed)) cancelIntent(database, intent)
  database.write({
    ...writeSubscription(
      groupId,
      userId,
      {...subscription, status},
      status === 'canceled' ? 'canceled_unpaid' : 'past_due_unpaid',
    ),
    ...changeRoles(database, groupId, userId, {from: subscription.priceId}),
  })
  changeBadge(database, groupId, userId, {from: subscription.priceId})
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
  if (!plan) return endMembership(database, groupId, userId, subscription, 'canceled')
  const isFirst = subscription.status === 'trialing'
  const firstDayPath = `memberships/firstDays/${subscription.id}`
  const isNewPlan = planId !== subscription.priceId
  const end = subscription.currentPeriodEndTimestamp
  const firstDay = isFirst || isNewPlan ? end : (database.read<number>(firstDayPath) ?? end)
  // A back end that slept for months asks for the present period alone.
  let count = 1
  while (addPeriods(firstDay, count, plan) <= now) count += 1
  const period = {
    periodEnd: addPeriods(firstDay, count, plan),
    periodStart: addPeriods(firstDay, count - 1, plan),
  }
  database.write({[firstDayPath]: firstDay})
  // Whom an admin moved during the trial never agreed to the other plan's initiation fee.
  const isMoved = isNewPlan && readAssignedPlanId(database, groupId, userId) === planId
  const fee = isFirst && !isMoved ? (plan.firstIntervalAdjustment?.amountInCents ?? 0) : 0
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

/** Brings all memberships up to the given time: trials end, periods are renewed or lapse. */
export function settleMemberships(database: Database, now = Date.now()) {
  const groups =
    database.read<Record<string, Record<string, Subscription>>>(`${root}/byGroup`) ?? {}
  for (const [groupId, subscriptions] of Object.entries(groups)) {
    for (const [userId, subscription] of Object.entries(subscriptions)) {
      if (!isLive(subscription) || subscription.paused) continue
      const {currentPeriodEndTimestamp: end, currentPeriodStartTimestamp: start} = subscription
      const isOverdue = subscription.status === 'past_due'
      if (isOverdue ? start + grace > now : end > now) continue
      const isLeaving = subscription.cancelAtPeriodEnd || !findMember(database, groupId, userId)
      if (isLeaving) endMembership(database, groupId, userId, subscription, 'canceled')
      else if (isOverdue) endMembership(database, groupId, userId, subscription, 'unpaid')
      else renewMembership(database, groupId, userId, subscription, now)
    }
  }

  const statuses =
    database.read<Record<string, Record<string, MembershipStatus>>>(`${root}/membershipStatus`) ??
    {}
  for (const [groupId, members] of Object.entries(statuses)) {
    for (const [userId, {currentPeriodEndTimestamp = 0, status}] of Object.entries(members)) {
      if (status !== 'trialing' || currentPeriodEndTimestamp > now) continue
      const path = `${root}/membershipStatus/${groupId}/${userId}`
      database.write({[`${path}/status`]: 'trial_expired', [`${path}/timestampLastUpdate`]: now})
    }
  }
}
