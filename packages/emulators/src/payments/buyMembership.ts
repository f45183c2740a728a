import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {newId} from '../ids.ts'
import {chargeSavedCard, isOpen, purposeOf} from './charges.ts'
import type {Purpose} from './charges.ts'
import {findTrialEnd} from './freeTrial.ts'
import {
  activateSubscription,
  buildInvitedRoleChange,
  buildPlanRequestRemoval,
  lockInitiationFee,
  readInitiationFee,
  readPlan,
  buildPlanNoticeRemoval,
} from './memberships.ts'
import {productOfGroup, readCustomer} from './paymentRecords.ts'
import type {Plan, Subscription} from './paymentRecords.ts'
import {addPeriods, monthsOf} from './periods.ts'
import {cancelIntent, findIntents} from './provider/provider.ts'

export type MembershipPurpose = Purpose & {
  /** the invitation that lets the user join, even if they pay later */
  inviteId?: string
  /** `upgrade` changes the plan during a paid period. */
  kind: 'renewal' | 'start' | 'upgrade'
  periodEnd: number
  periodStart: number
  planId: string
  source: Subscription['source']
  subscriptionId: string
  type: 'groupMembership'
}

/** Unpaid purchases of one user, or of all users. */
const findOpenPurchases = (database: Database, groupId: string, userId?: string) =>
  findIntents(database, intent => {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    return (
      purpose?.kind === 'start' &&
      purpose.communityId === groupId &&
      (userId === undefined || purpose.userId === userId) &&
      isOpen(intent)
    )
  })

export function cancelPurchases(database: Database, groupId: string, userId?: string) {
  for (const intent of findOpenPurchases(database, groupId, userId)) cancelIntent(database, intent)
}

/**
 * Cancels purchases that haven't been paid for a day. A later payment could let a user join a group that has
 * since closed.
 */
export function cancelAbandonedPurchases(database: Database, now: number) {
  const forgotten = findIntents(
    database,
    intent =>
      isOpen(intent) &&
      now - intent.createdAt >= DAY &&
      purposeOf<MembershipPurpose>(intent, 'groupMembership')?.kind === 'start',
  )
  for (const intent of forgotten) cancelIntent(database, intent)
}

const firstPaymentOf = ({firstIntervalAdjustment, price}: Plan) =>
  (price?.amountInCents ?? 0) + (firstIntervalAdjustment?.amountInCents ?? 0)

/**
 * Cancels unpaid purchases whose terms have changed: the user now gets a free trial, or the price is
 * different, or the plan was deleted.
 */
export function cancelOutdatedPurchases(database: Database, groupId: string) {
  for (const intent of findOpenPurchases(database, groupId)) {
    const {planId, userId} = intent.purpose as MembershipPurpose
    const plan = readPlan(database, groupId, planId)
    const isFree = findTrialEnd(database, groupId, userId) > Date.now()
    if (isFree || !plan?.active || firstPaymentOf(plan) !== intent.amount)
      cancelIntent(database, intent)
  }
}

/** The response to a purchase. If `ok` is false, the client secret is for the bank's authentication. */
export type PurchaseResult = {ok: boolean; paymentIntentClientSecret?: string; status: string}

export function buyMembership(
  database: Database,
  {
    groupId,
    inviteId,
    plan,
    roleId,
    source,
    trialEnd,
    userId,
  }: {
    groupId: string
    inviteId?: string
    plan: Plan
    roleId?: string
    source: Subscription['source']
    trialEnd: number
    userId: string
  },
): PurchaseResult {
  const now = Date.now()
  const amount = firstPaymentOf(plan)
  const isTrial = amount > 0 && trialEnd > now
  const isCharged = amount > 0 && !isTrial
  const cardId = readCustomer(database, userId).paymentMethod?.id
  for (const intent of findOpenPurchases(database, groupId, userId)) {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    // An open intent for another card or price can't be reused.
    const isSame =
      purpose?.planId === plan.id && intent.amount === amount && intent.paymentMethodId === cardId
    if (isCharged && intent.status === 'requires_action' && isSame) {
      return {ok: false, paymentIntentClientSecret: intent.secret, status: 'incomplete'}
    }
    cancelIntent(database, intent)
  }

  const id = `sub_${newId(24)}`
  if (!isCharged) {
    const subscription: Subscription = {
      currentPeriodEndTimestamp: isTrial ? trialEnd : addPeriods(now, 1, plan),
      currentPeriodStartTimestamp: now,
      id,
      initiationFees: {[plan.id]: plan.firstIntervalAdjustment?.amountInCents ?? 0},
      priceId: plan.id,
      productId: productOfGroup(groupId),
      source,
      status: isTrial ? 'trialing' : 'active',
    }
    activateSubscription(database, groupId, userId, subscription, {
      ...buildPlanRequestRemoval(groupId, userId),
      ...buildPlanNoticeRemoval(database, groupId, userId),
      ...buildInvitedRoleChange(groupId, userId, roleId),
    })
    return {ok: true, status: subscription.status}
  }

  const intent = chargeSavedCard<MembershipPurpose>(database, {
    amount,
    communityId: groupId,
    currency: plan.price?.currency ?? 'usd',
    inviteId,
    kind: 'start',
    offSession: false,
    periodEnd: addPeriods(now, 1, plan),
    periodStart: now,
    planId: plan.id,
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

/**
 * Upgrades to another plan, and charges the price difference for the rest of the period. A plan with another
 * billing interval starts a new period today, with credit for the rest of the old one. Returns whether the
 * payment succeeded.
 */
export function upgradeMembership(
  database: Database,
  {
    groupId,
    plan,
    subscription,
    trialEnd,
    userId,
  }: {groupId: string; plan: Plan; subscription: Subscription; trialEnd: number; userId: string},
) {
  const former = readPlan(database, groupId, subscription.priceId)
  const formerPrice = former?.price?.amountInCents ?? 0
  const now = Date.now()
  const {currentPeriodEndTimestamp: end, currentPeriodStartTimestamp: start} = subscription
  const isTrial = subscription.status === 'trialing'
  // After a free plan, a new period starts.
  const isFirstPayment = formerPrice === 0 && !isTrial
  const isFree = isFirstPayment && trialEnd > now
  // Nothing was paid for the current period: it is a trial, or hasn't started yet.
  const isUnpaid = isTrial || isFree || (!isFirstPayment && start > now)
  const startsNewPeriod =
    isFirstPayment || (!isTrial && former !== undefined && monthsOf(former) !== monthsOf(plan))
  const remainingShare = isFirstPayment ? 0 : Math.max(0, Math.min(1, (end - now) / (end - start)))
  const price = plan.price?.amountInCents ?? 0
  const difference = startsNewPeriod
    ? price - formerPrice * remainingShare
    : (price - formerPrice) * remainingShare
  const fee = readInitiationFee(database, groupId, {plan, subscription})
  const amount = isUnpaid ? 0 : Math.round(difference) + fee
  const period = startsNewPeriod
    ? {periodEnd: addPeriods(now, 1, plan), periodStart: now}
    : {periodEnd: end, periodStart: start}
  if (amount <= 0) {
    const changed: Subscription = {
      ...subscription,
      ...lockInitiationFee(subscription, plan.id, fee),
      cancelAtPeriodEnd: false,
      nextPeriodPriceId: undefined,
      priceId: plan.id,
      source: 'user',
      ...(isFree && {
        currentPeriodEndTimestamp: trialEnd,
        currentPeriodStartTimestamp: now,
        status: 'trialing',
      }),
    }
    activateSubscription(database, groupId, userId, changed, {
      ...buildPlanRequestRemoval(groupId, userId),
      ...buildPlanNoticeRemoval(database, groupId, userId),
    })
    return true
  }
  const intent = chargeSavedCard<MembershipPurpose>(database, {
    ...period,
    amount,
    communityId: groupId,
    currency: plan.price?.currency ?? 'usd',
    kind: 'upgrade',
    // The app handles only success or failure here, so it can't show the bank's authentication.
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
