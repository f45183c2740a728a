import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {newId} from '../ids.ts'
import {chargeSavedCard, isOpen, purposeOf} from './charges.ts'
import type {Purpose} from './charges.ts'
import {findTrialEnd} from './freeTrial.ts'
import {
  closePlanRequest,
  removePlanNews,
  activateSubscription,
  readInitiationFee,
  readPlan,
  lockInitiationFee,
} from './memberships.ts'
import {productOfGroup, readCustomer} from './paymentRecords.ts'
import type {Plan, Subscription} from './paymentRecords.ts'
import {addPeriods, monthsOf} from './periods.ts'
import {cancelIntent, findIntents} from './provider/provider.ts'

export type MembershipPurpose = Purpose & {
  /** the invitation with which somebody may come in, however late they pay */
  inviteId?: string
  /** "upgrade" changes the plan in the middle of a period that is paid. */
  kind: 'renewal' | 'start' | 'upgrade'
  periodEnd: number
  periodStart: number
  planId: string
  source: Subscription['source']
  subscriptionId: string
  type: 'groupMembership'
}

/** Purchases that were begun and never paid, of one person or of all. */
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
 * What a bank was asked about is answered within a day, or never: by a purchase of last month somebody would
 * come in by a door that has closed since.
 */
export function cancelAbandonedPurchases(database: Database, now: number) {
  const forgotten = findIntents(
    database,
    intent =>
      intent.status === 'requires_action' &&
      now - intent.createdAt >= DAY &&
      purposeOf<MembershipPurpose>(intent, 'groupMembership')?.kind === 'start',
  )
  for (const intent of forgotten) cancelIntent(database, intent)
}

const firstPaymentOf = ({firstIntervalAdjustment, price}: Plan) =>
  (price?.amountInCents ?? 0) + (firstIntervalAdjustment?.amountInCents ?? 0)

/** Whoever reads of free days by now, or of another fee, must not pay by what their bank was asked before. */
export function cancelOutdatedPurchases(database: Database, groupId: string) {
  for (const intent of findOpenPurchases(database, groupId)) {
    const {planId, userId} = intent.purpose as MembershipPurpose
    const plan = readPlan(database, groupId, planId)
    const isFree = findTrialEnd(database, groupId, userId) > Date.now()
    if (isFree || !plan || firstPaymentOf(plan) !== intent.amount) cancelIntent(database, intent)
  }
}

/** The back end's answer to a purchase; without `ok` the secret leads to what the bank still asks. */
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
    // What was asked about another card, or another price, is not what is bought now.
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
      ...closePlanRequest(groupId, userId),
      ...removePlanNews(database, groupId, userId),
      ...(roleId && {[`communityRoleMembers/${groupId}/${roleId}/${userId}`]: true}),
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
 * Charges the difference for what is left of the period. A plan with longer or shorter ones begins its
 * own today, less what is left of the former. Answers whether the card was accepted.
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
  // Who paid nothing so far begins a period of their own.
  const isFirstPayment = formerPrice === 0 && !isTrial
  const isFree = isFirstPayment && trialEnd > now
  // Nothing is paid yet that could be made good: of a trial, and of a period that begins later.
  const isUnpaid = isTrial || isFree || (!isFirstPayment && start > now)
  const beginsAnew =
    isFirstPayment || (!isTrial && former !== undefined && monthsOf(former) !== monthsOf(plan))
  const left = isFirstPayment ? 0 : Math.max(0, Math.min(1, (end - now) / (end - start)))
  const price = plan.price?.amountInCents ?? 0
  const difference = beginsAnew ? price - formerPrice * left : (price - formerPrice) * left
  const fee = readInitiationFee(database, groupId, {plan, subscription})
  const amount = isUnpaid ? 0 : Math.round(difference) + fee
  const period = beginsAnew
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
      ...closePlanRequest(groupId, userId),
      ...removePlanNews(database, groupId, userId),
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
