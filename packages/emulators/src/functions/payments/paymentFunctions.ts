import {Addresses} from '../../../../components/src/config/settings.ts'
import type {IncompletePaymentRecord} from '../../../../components/src/model/payments/paymentRecords.ts'
import {readPlanTerms} from '../../../../components/src/model/payments/planTerms.ts'
import {HOUR} from '../../durations.ts'
import {FunctionError, failedPrecondition} from '../../FunctionError.ts'
import {findInvite, findInvitedRole, requireActiveGroup} from '../../invites/joinRules.ts'
import type {Invite} from '../../invites/joinRules.ts'
import {newKey} from '../../ids.ts'
import {buyMembership, upgradeMembership} from '../../payments/buyMembership.ts'
import {payEventDebt} from '../../payments/events/payEventDebt.ts'
import {isExempt} from '../../payments/exemptions.ts'
import {findTrialEnd} from '../../payments/freeTrial.ts'
import {readInvitedPlanId} from '../../payments/invitedPlans.ts'
import {
  joinGroupWithPlan,
  buildPlanNoticeRemoval,
  buildPlanRequestRemoval,
  isChosen,
  isLive,
  readInitiationFee,
  readPlan,
  readSubscription,
  lockInitiationFee,
  toMembershipStatus,
  buildSubscriptionChanges,
} from '../../payments/memberships.ts'
import {
  groupOfProduct,
  readAssignedPlanId,
  readCustomer,
  readPaymentSettings,
} from '../../payments/paymentRecords.ts'
import type {Plan, Subscription} from '../../payments/paymentRecords.ts'
import {requireSameMode} from '../../payments/payoutAccounts.ts'
import {applyPlanAssignments} from '../../payments/planAssignments.ts'
import {
  confirmIntent,
  createCustomer,
  createEphemeralKey,
  createIntent,
  readIntent,
} from '../../payments/provider/provider.ts'
import {requireBuyerCanJoin} from '../../payments/buyerJoinRules.ts'
import type {RoleRecord} from '../../records/membership.ts'
import {readId, readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireGroup} from '../groups/requireGroup.ts'

/** Returns the user's customer id at Stripe, and creates a customer if there is none. */
export function requireCustomer(call: Call) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const existingId = readCustomer(database, userId).customerId
  if (existingId) return existingId
  const customerId = createCustomer(database, userId)
  database.write({
    [`stripe/users/${userId}/customerId`]: customerId,
    [`stripe/users/${userId}/id`]: userId,
    [`stripe/users/${userId}/testMode`]: true,
  })
  return customerId
}

/**
 * Returns a plan that the user can buy. Hidden plans need an assignment or an invitation, and plans that
 * require approval need an assignment.
 */
function requirePlan(call: Call, groupId: string, planId: string): Plan {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const plan = readPlan(database, groupId, planId)
  const isAssigned = readAssignedPlanId(database, groupId, userId) === planId
  const isShown = plan?.userVisible || readInvitedPlanId(database, groupId, userId) === planId
  const isOffered = isShown && !plan?.requiresApproval
  if (!readPaymentSettings(database, groupId).active || !plan?.active) {
    throw new FunctionError('not-found', 'The group doesn’t sell this plan')
  }
  if (!isOffered && !isAssigned) {
    const reason = {reason: 'approval-required'}
    throw new FunctionError(
      'failed-precondition',
      'This plan has to be assigned by an admin',
      reason,
    )
  }
  return plan
}

const hasPrice = ({firstIntervalAdjustment, price}: Plan) =>
  Boolean(price?.amountInCents || firstIntervalAdjustment?.amountInCents)

function requireCard(call: Call, groupId: string, plan: Plan) {
  const {userId} = requirePerson(call)
  if (hasPrice(plan) && !readCustomer(call.world.database, userId).paymentMethod) {
    throw failedPrecondition('Add a card first')
  }
  if (hasPrice(plan)) requireSameMode(call.world.database, groupId, userId)
}

/** Rejects payments from users who are exempt from fees through their current or invited role. */
function requirePayer(call: Call, groupId: string, plan: Plan, invitedRole?: RoleRecord) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const isExemptFromPaying =
    invitedRole?.benefits?.paidMembershipExempt ||
    readSubscription(database, groupId, userId)?.paused ||
    (!isLive(readSubscription(database, groupId, userId)) && isExempt(database, groupId, userId))
  if (hasPrice(plan) && isExemptFromPaying) {
    const reason = {reason: 'exempt'}
    throw new FunctionError('failed-precondition', 'The user’s role is exempt from fees', reason)
  }
}

const priceChanged = () =>
  new FunctionError('failed-precondition', 'The price of the plan has changed', {
    reason: 'price-changed',
  })

/**
 * Rejects a purchase if its terms have changed since the app displayed them: the initiation fee, the
 * price of a plan without subscribers, the current membership, or the start of billing. Older app
 * versions send only some of these. For upgrades the app displays the two plans instead of an amount,
 * which is their price difference for the rest of the period.
 */
function requireCurrentTerms(
  payload: Payload,
  {
    fee,
    plan,
    startsAt,
    subscription,
  }: {fee?: number; plan: Plan; startsAt: number; subscription?: Subscription},
) {
  const planTerms = readPlanTerms(plan)
  // Older app versions display the full fee even to users who pay less.
  const isWholeFee = payload.initiationFeeInCents === planTerms.initiationFeeInCents
  const terms = {
    ...planTerms,
    ...(fee !== undefined && !isWholeFee && {initiationFeeInCents: fee}),
    currentPeriodEndTimestamp: subscription?.currentPeriodEndTimestamp,
    currentPriceId: subscription?.priceId,
  }
  const isChanged = Object.entries(terms).some(
    ([field, value]) => (payload[field] ?? value) !== value,
  )
  // Tolerates different clocks of device and server, for trials that start with the purchase.
  const earliest = Number(payload.billingStartsAt ?? 0) - HOUR
  if (!isChanged && !(hasPrice(plan) && earliest > Math.max(startsAt, Date.now()))) return
  throw priceChanged()
}

/** Returns the caller's own active subscription. */
function requireSubscription(payload: Payload, call: Call) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const id = readId(payload, 'subscriptionId')
  const subscription = database.read<Subscription>(`stripe/subscriptions/byUser/${userId}/${id}`)
  if (!isLive(subscription)) throw new FunctionError('not-found', 'There is no such subscription')
  return {groupId: groupOfProduct(subscription.productId), subscription, userId}
}

const changeSubscription = (payload: Payload, call: Call, fields: Partial<Subscription>) => {
  const {groupId, subscription, userId} = requireSubscription(payload, call)
  const changed = {...subscription, ...fields}
  const {database} = call.world
  database.write({
    ...buildSubscriptionChanges(groupId, userId, changed, toMembershipStatus(changed)),
    ...buildPlanNoticeRemoval(database, groupId, userId),
  })
}

/** Members can't continue with a plan that the group has deleted. */
function requireActivePlan(call: Call, groupId: string, planId: string) {
  if (!readPlan(call.world.database, groupId, planId)?.active) {
    throw new FunctionError('not-found', 'The group no longer has this plan')
  }
}

/** Whether a plan has a higher price for the same billing interval, or any price after a free plan. */
const isMoreExpensive = (plan: Plan, former: Plan | undefined) => {
  if (!former || !hasPrice(former)) return hasPrice(plan)
  const hasSameInterval = plan.price?.interval === former.price?.interval
  return hasSameInterval && (plan.price?.amountInCents ?? 0) > (former.price?.amountInCents ?? 0)
}

function requireEntry(payload: Payload, call: Call, planId: string, invite: Invite | null = null) {
  const {userId} = requirePerson(call)
  const communityId = readId(payload, 'communityId')
  requireBuyerCanJoin(call, {communityId, planId, userId}, invite)
}

function changePlan(payload: Payload, call: Call, plan: Plan) {
  const {groupId, subscription, userId} = requireSubscription(payload, call)
  const {database} = call.world
  if (plan.id === subscription.priceId) {
    // A repeated call after a lost response, or a return to the current plan.
    changeSubscription(payload, call, {cancelAtPeriodEnd: false, nextPeriodPriceId: undefined})
    return
  }
  const formerPlan = readPlan(database, groupId, subscription.priceId)
  const isUpgrade = isMoreExpensive(plan, formerPlan)
  // A change scheduled for the next period can be made now if the plan is more expensive.
  if (plan.id === subscription.nextPeriodPriceId && !isUpgrade) return
  if (subscription.status === 'past_due') {
    const reason = {reason: 'payment-due'}
    throw new FunctionError('failed-precondition', 'A payment is overdue', reason)
  }
  requirePayer(call, groupId, plan)
  const isFree = formerPlan !== undefined && !hasPrice(formerPlan)
  const trialEnd = isFree ? findTrialEnd(database, groupId, userId) : 0
  const startsAt = isUpgrade ? trialEnd : subscription.currentPeriodEndTimestamp
  const fee = readInitiationFee(database, groupId, {plan, subscription})
  requireCurrentTerms(payload, {fee, plan, startsAt, subscription})
  requireCard(call, groupId, plan)
  if (isUpgrade) {
    const isPaid = upgradeMembership(database, {groupId, plan, subscription, trialEnd, userId})
    if (!isPaid) throw failedPrecondition('The card was refused')
    return
  }
  changeSubscription(payload, call, {
    ...lockInitiationFee(subscription, plan.id, fee),
    cancelAtPeriodEnd: false,
    nextPeriodPriceId: plan.id,
  })
  // Like a purchase, this closes an open plan request. Its approval would replace the plan chosen now.
  database.write(buildPlanRequestRemoval(groupId, userId))
}

/** These callables always act for the caller, and ignore user ids in the payload. */
export const paymentFunctions = {
  'stripe-cancelSubscription': (payload, call) => {
    changeSubscription(payload, call, {cancelAtPeriodEnd: true, nextPeriodPriceId: undefined})
    return null
  },

  'stripe-cancelSubscriptionSchedule': (payload, call) => {
    const {groupId, subscription, userId} = requireSubscription(payload, call)
    const {database} = call.world
    requireActivePlan(call, groupId, subscription.priceId)
    changeSubscription(payload, call, {nextPeriodPriceId: undefined})
    // If a leader assigned the scheduled plan, removes the assignment, which would schedule it again.
    if (readAssignedPlanId(database, groupId, userId) === subscription.nextPeriodPriceId) {
      const path = `stripe/subscriptions/membershipPlanAssignments/${groupId}/${userId}`
      database.write({[path]: null})
    }
    return null
  },

  'stripe-changeSubscriptionPrice': (payload, call) => {
    const {groupId, userId} = requireSubscription(payload, call)
    if (readId(payload, 'communityId') !== groupId) {
      throw new FunctionError('invalid-argument', 'The subscription belongs to another group')
    }
    const plan = requirePlan(call, groupId, readId(payload, 'tierId'))
    requireEntry(payload, call, plan.id)
    changePlan(payload, call, plan)
    // The user may have left the group while the subscription was active.
    joinGroupWithPlan(call.world.database, groupId, userId)
    return null
  },

  'stripe-createCustomer': (_, call) => {
    requireCustomer(call)
    return null
  },

  'stripe-createSetupIntent': (_, call) => {
    const customerId = requireCustomer(call)
    const {secret} = createIntent(call.world.database, {customerId})
    return {
      customerEphemeralKeySecret: createEphemeralKey(),
      customerId,
      setupIntentClientSecret: secret,
    }
  },

  'stripe-createSubscription': (payload, call) => {
    const {userId} = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    const planId = readId(payload, 'priceId')
    const existing = readSubscription(database, groupId, userId)
    if (isChosen(existing) && existing.priceId === planId) {
      requireEntry(payload, call, planId)
      joinGroupWithPlan(database, groupId, userId)
      if (existing.cancelAtPeriodEnd) {
        // Buying the same plan again before the paid period ends withdraws the cancellation.
        requirePlan(call, groupId, planId)
        const restored = {...existing, cancelAtPeriodEnd: false}
        database.write(
          buildSubscriptionChanges(groupId, userId, restored, toMembershipStatus(restored)),
        )
      }
      return {ok: true, status: existing.status}
    }
    if (isChosen(existing)) {
      throw new FunctionError('already-exists', 'The user already has a membership')
    }
    const plan = requirePlan(call, groupId, planId)
    const invite = findInvite(payload, call, groupId, userId)
    requireEntry(payload, call, planId, invite)
    const invitedRole = findInvitedRole(call, groupId, userId, invite)
    requirePayer(call, groupId, plan, invitedRole)
    const trialEnd = findTrialEnd(database, groupId, userId, {offer: invite?.membership})
    requireCurrentTerms(payload, {plan, startsAt: trialEnd})
    requireCard(call, groupId, plan)
    return buyMembership(database, {
      groupId,
      inviteId: invite ? readId(payload, 'inviteId') : undefined,
      plan,
      roleId: invitedRole?.id,
      source: readText(payload, 'source') === 'invite' ? 'invite' : 'user',
      trialEnd,
      userId,
    })
  },

  'stripe-processIncompletePayment': (payload, call) => {
    const {userId} = requirePerson(call)
    const {database} = call.world
    const paymentId = readId(payload, 'paymentId')
    // A repeated call after a lost response: the payment is complete.
    if (database.read(`stripe/userPayments/${userId}/${paymentId}`) !== null) return null
    const incompletePayment = database.read<IncompletePaymentRecord>(
      `stripe/incompletePayments/${userId}/${paymentId}`,
    )
    const intent = incompletePayment?.paymentIntentId
      ? readIntent(database, incompletePayment.paymentIntentId)
      : null
    if (!incompletePayment || (!intent && !incompletePayment.eventId)) {
      throw new FunctionError('not-found', 'There is no unpaid amount with this id')
    }
    const paymentMethodId = readCustomer(database, userId).paymentMethod?.id
    const {status} = intent
      ? confirmIntent(database, intent, {offSession: true, paymentMethodId})
      : payEventDebt(database, userId, {...incompletePayment, id: paymentId})
    if (status !== 'succeeded') throw failedPrecondition('The card was refused')
    return null
  },

  'stripe-restoreSubscription': (payload, call) => {
    const {groupId, subscription, userId} = requireSubscription(payload, call)
    requireActiveGroup(call, groupId)
    const planId = readAssignedPlanId(call.world.database, groupId, userId) ?? subscription.priceId
    requireActivePlan(call, groupId, planId)
    // A leader may have assigned another plan while the user was confirming. Older app versions don't
    // send the displayed plan.
    if ((payload.tierId ?? planId) !== planId) throw priceChanged()
    changeSubscription(payload, call, {cancelAtPeriodEnd: false})
    applyPlanAssignments(call.world, groupId, [userId])
    return null
  },

  'stripe-saveDisputedPayment': (payload, call) => {
    const {userId} = requirePerson(call)
    const {database} = call.world
    const paymentId = readId(payload, 'paymentId')
    if (database.read(`stripe/incompletePayments/${userId}/${paymentId}`) === null) {
      return {errorCode: 'not-found'}
    }
    const rationale = readText(payload, 'rationale')
    // Further reasons are added to the first one. A repeated call sends the same reason.
    const path = `disputes/${userId}/${paymentId}`
    const disputes = Object.values(database.read<Record<string, {rationale?: string}>>(path) ?? {})
    if (!disputes.some(dispute => dispute.rationale === rationale)) {
      database.write({[`${path}/${newKey()}`]: {rationale, timestampCreation: Date.now()}})
      const dispute = `Dispute of the payment ${paymentId}, from the user ${userId}: ${rationale}`
      call.world.sendMail(Addresses.support, dispute)
    }
    return {result: 'ok'}
  },
} satisfies Callables
