import type {IncompletePaymentRecord} from '../../../../components/src/model/payments/paymentRecords.ts'
import {readPlanTerms} from '../../../../components/src/model/payments/planTerms.ts'
import {HOUR} from '../../durations.ts'
import {FunctionError, failedPrecondition} from '../../FunctionError.ts'
import {findInvite, findInvitedRole, requireActiveGroup} from '../../invites/joinRules.ts'
import type {Invite} from '../../invites/joinRules.ts'
import {newKey} from '../../ids.ts'
import {buyMembership, upgradeMembership} from '../../payments/buyMembership.ts'
import type {MembershipPurpose} from '../../payments/buyMembership.ts'
import {purposeOf} from '../../payments/charges.ts'
import {payEventDebt} from '../../payments/events/payEventDebt.ts'
import {isExempt} from '../../payments/exemptions.ts'
import {findTrialEnd} from '../../payments/freeTrial.ts'
import {readInvitedPlanId} from '../../payments/invitedPlans.ts'
import {
  joinGroupWithPlan,
  removePlanNews,
  isChosen,
  isLive,
  readInitiationFee,
  readPlan,
  readSubscription,
  lockInitiationFee,
  toMembershipStatus,
  writeSubscription,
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

/** The person as a customer of the payment provider, who is made one at the first need. */
export function requireCustomer(call: Call) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const known = readCustomer(database, userId).customerId
  if (known) return known
  const customerId = createCustomer(database, userId)
  database.write({
    [`stripe/users/${userId}/customerId`]: customerId,
    [`stripe/users/${userId}/id`]: userId,
    [`stripe/users/${userId}/testMode`]: true,
  })
  return customerId
}

/**
 * A plan that the group offers to this person: an assignment opens hidden and approval-only ones, an
 * invitation the hidden ones.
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
    throw new FunctionError('failed-precondition', 'An admin has to assign this plan first', reason)
  }
  return plan
}

const costs = ({firstIntervalAdjustment, price}: Plan) =>
  Boolean(price?.amountInCents || firstIntervalAdjustment?.amountInCents)

function requireCard(call: Call, groupId: string, plan: Plan) {
  const {userId} = requirePerson(call)
  if (costs(plan) && !readCustomer(call.world.database, userId).paymentMethod) {
    throw failedPrecondition('Add a card first')
  }
  if (costs(plan)) requireSameMode(call.world.database, groupId, userId)
}

/** Nobody pays who need not: their role, or the one that they are invited to, frees them. */
function requirePayer(call: Call, groupId: string, plan: Plan, invitedRole?: RoleRecord) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const isSpared =
    invitedRole?.benefits?.paidMembershipExempt ||
    readSubscription(database, groupId, userId)?.paused ||
    (!isLive(readSubscription(database, groupId, userId)) && isExempt(database, groupId, userId))
  if (costs(plan) && isSpared) {
    const reason = {reason: 'exempt'}
    throw new FunctionError('failed-precondition', 'Their role frees them of paying', reason)
  }
}

const priceChanged = () =>
  new FunctionError('failed-precondition', 'The plan has another price now', {
    reason: 'price-changed',
  })

/**
 * An initiation fee may change while somebody reads it, and so may the price of a plan that nobody has yet, the
 * membership that they change, and the day on which billing starts. An older app doesn't say all that it has
 * shown. Of an upgrade it shows no sum, but the two plans whose difference is paid for the rest of the period.
 */
function requireShownTerms(
  payload: Payload,
  {
    fee,
    plan,
    startsAt,
    subscription,
  }: {fee?: number; plan: Plan; startsAt: number; subscription?: Subscription},
) {
  const planTerms = readPlanTerms(plan)
  // An older app shows the plan's whole fee also to whoever pays less.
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
  // A trial that begins with the purchase is counted by two clocks.
  const earliest = Number(payload.billingStartsAt ?? 0) - HOUR
  if (!isChanged && !(costs(plan) && earliest > Math.max(startsAt, Date.now()))) return
  throw priceChanged()
}

/** The person's own subscription, which still runs. */
function requireSubscription(payload: Payload, call: Call) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const id = readId(payload, 'subscriptionId')
  const own = database.read<Subscription>(`stripe/subscriptions/byUser/${userId}/${id}`)
  if (!isLive(own)) throw new FunctionError('not-found', 'There is no such subscription')
  return {groupId: groupOfProduct(own.productId), subscription: own, userId}
}

const changeSubscription = (payload: Payload, call: Call, fields: Partial<Subscription>) => {
  const {groupId, subscription, userId} = requireSubscription(payload, call)
  const changed = {...subscription, ...fields}
  const {database} = call.world
  database.write({
    ...writeSubscription(groupId, userId, changed, toMembershipStatus(changed)),
    ...removePlanNews(database, groupId, userId),
  })
}

/** Nobody goes on with a plan that the group has deleted. */
function requireLivingPlan(call: Call, groupId: string, planId: string) {
  if (!readPlan(call.world.database, groupId, planId)?.active) {
    throw new FunctionError('not-found', 'The group no longer has this plan')
  }
}

/** A plan billed by months or years as before that costs more, or any with a price after a free one. */
const isDearer = (plan: Plan, former: Plan | undefined) => {
  if (!former || !costs(former)) return costs(plan)
  const isSameRhythm = plan.price?.interval === former.price?.interval
  return isSameRhythm && (plan.price?.amountInCents ?? 0) > (former.price?.amountInCents ?? 0)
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
    // Asked again after a lost answer, or back to what is already paid.
    changeSubscription(payload, call, {cancelAtPeriodEnd: false, nextPeriodPriceId: undefined})
    return
  }
  const former = readPlan(database, groupId, subscription.priceId)
  const isUpgrade = isDearer(plan, former)
  // Nobody has to wait for a dearer plan that was settled for the next period.
  if (plan.id === subscription.nextPeriodPriceId && !isUpgrade) return
  if (subscription.status === 'past_due') {
    const reason = {reason: 'payment-due'}
    throw new FunctionError('failed-precondition', 'Pay what is due first', reason)
  }
  requirePayer(call, groupId, plan)
  const isFree = former !== undefined && !costs(former)
  const trialEnd = isFree ? findTrialEnd(database, groupId, userId) : 0
  const startsAt = isUpgrade ? trialEnd : subscription.currentPeriodEndTimestamp
  const fee = readInitiationFee(database, groupId, {plan, subscription})
  requireShownTerms(payload, {fee, plan, startsAt, subscription})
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
}

/** All of them act for whoever calls, whatever the payload says. */
export const paymentFunctions = {
  'stripe-cancelSubscription': (payload, call) => {
    changeSubscription(payload, call, {cancelAtPeriodEnd: true, nextPeriodPriceId: undefined})
    return null
  },

  'stripe-cancelSubscriptionSchedule': (payload, call) => {
    const {groupId, subscription, userId} = requireSubscription(payload, call)
    const {database} = call.world
    requireLivingPlan(call, groupId, subscription.priceId)
    changeSubscription(payload, call, {nextPeriodPriceId: undefined})
    // The change may have been an admin's, whose word would otherwise bring it back.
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
    // Whoever had left while it ran comes back with it.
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
    const held = readSubscription(database, groupId, userId)
    if (isChosen(held) && held.priceId === planId) {
      requireEntry(payload, call, planId)
      joinGroupWithPlan(database, groupId, userId)
      if (held.cancelAtPeriodEnd) {
        // Bought again within the time that is paid, it goes on after it.
        requirePlan(call, groupId, planId)
        const restored = {...held, cancelAtPeriodEnd: false}
        database.write(writeSubscription(groupId, userId, restored, toMembershipStatus(restored)))
      }
      return {ok: true, status: held.status}
    }
    if (isChosen(held)) {
      throw new FunctionError('already-exists', 'There is a membership already: change its plan')
    }
    const plan = requirePlan(call, groupId, planId)
    const invite = findInvite(payload, call, groupId, userId)
    requireEntry(payload, call, planId, invite)
    const invitedRole = findInvitedRole(call, groupId, userId, invite)
    requirePayer(call, groupId, plan, invitedRole)
    const trialEnd = findTrialEnd(database, groupId, userId, {offer: invite?.membership})
    requireShownTerms(payload, {plan, startsAt: trialEnd})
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
    // Whoever lost the first answer asks again, and must not pay again.
    if (database.read(`stripe/userPayments/${userId}/${paymentId}`) !== null) return null
    const debt = database.read<IncompletePaymentRecord>(
      `stripe/incompletePayments/${userId}/${paymentId}`,
    )
    const intent = debt?.paymentIntentId ? readIntent(database, debt.paymentIntentId) : null
    if (!debt || (!intent && !debt.eventId)) {
      throw new FunctionError('not-found', 'Nothing is owed under this id')
    }
    const purpose = intent && purposeOf<MembershipPurpose>(intent, 'groupMembership')
    if (purpose?.kind === 'start') {
      // Paying makes them a member: since then the door may have been closed to them.
      const {communityId, inviteId, planId} = purpose
      const asked = {communityId, inviteId}
      requireEntry(asked, call, planId, findInvite(asked, call, communityId, userId))
    }
    const paymentMethodId = readCustomer(database, userId).paymentMethod?.id
    const {status} = intent
      ? confirmIntent(database, intent, {offSession: true, paymentMethodId})
      : payEventDebt(database, userId, {...debt, id: paymentId})
    if (status !== 'succeeded') throw failedPrecondition('The card was refused')
    return null
  },

  'stripe-restoreSubscription': (payload, call) => {
    const {groupId, subscription, userId} = requireSubscription(payload, call)
    requireActiveGroup(call, groupId)
    const planId = readAssignedPlanId(call.world.database, groupId, userId) ?? subscription.priceId
    requireLivingPlan(call, groupId, planId)
    // A leader has chosen another plan while they were asked. An older app doesn't say which it named.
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
    // A later reason stands beside the first. Whoever lost the answer sends the same one again.
    const path = `disputes/${userId}/${paymentId}`
    const known = Object.values(database.read<Record<string, {rationale?: string}>>(path) ?? {})
    if (!known.some(dispute => dispute.rationale === rationale)) {
      database.write({[`${path}/${newKey()}`]: {rationale, timestampCreation: Date.now()}})
    }
    return {result: 'ok'}
  },
} satisfies Callables
