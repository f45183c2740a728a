import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {AppNotification} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import type {World} from '../World.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {
  buildDebtRemoval,
  isOpen,
  isPaid,
  purposeOf,
  buildDebtChanges,
  buildPaymentChanges,
} from './charges.ts'
import {isExempt} from './exemptions.ts'
import {
  activateSubscription,
  buildInvitedRoleChange,
  buildPlanRequestRemoval,
  firstDayPath,
  isChosen,
  isLive,
  readPlan,
  readSubscription,
  refusedAtPath,
  buildPlanNoticeRemoval,
  subscriptionsPath,
  buildPlanRoleChanges,
  toSubscription,
  buildSubscriptionChanges,
} from './memberships.ts'
import type {Subscription} from './paymentRecords.ts'
import {addPeriods} from './periods.ts'
import {formatMoney} from './priceTexts.ts'
import {changedIntents, confirmIntent, findIntents, refundIntent} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'
import {canBuyerJoin, findInvitedRoleOfBuyer} from './buyerJoinRules.ts'

/** Keeps a scheduled cancellation or plan change when a late payment arrives. */
const preserveScheduledChanges = (
  {cancelAtPeriodEnd, nextPeriodPriceId}: Subscription,
  paidPlanId: string,
) => ({
  cancelAtPeriodEnd,
  nextPeriodPriceId: nextPeriodPriceId === paidPlanId ? undefined : nextPeriodPriceId,
})

/** Keeps the agreed initiation fee of the next plan when a late payment arrives. */
const preserveNextInitiationFee = (
  {initiationFees, nextPeriodPriceId: nextId}: Subscription,
  paidId: string,
) =>
  nextId && nextId !== paidId && initiationFees?.[nextId] !== undefined
    ? {initiationFees: {[nextId]: initiationFees[nextId]}}
    : {}

/**
 * Whether the purchase is still valid when the payment succeeds. In the meantime, the group may have closed
 * to new members, or the user may have got an exempt role or another membership.
 */
function isStillValid(world: World, purpose: MembershipPurpose, current: Subscription | null) {
  const {communityId: groupId, kind, subscriptionId, userId} = purpose
  if (kind !== 'start') return isLive(current) && current.id === subscriptionId
  if (isChosen(current) || isExempt(world.database, groupId, userId)) return false
  return canBuyerJoin(world, purpose)
}

/** Starts, renews or changes the membership and records the payment, in one write. */
function applySuccessfulPayment(
  world: World,
  intent: Intent,
  purpose: MembershipPurpose,
  current: Subscription | null,
) {
  const {database} = world
  const {communityId: groupId, kind, subscriptionId, userId} = purpose
  const plan = readPlan(database, groupId, purpose.planId)
  const now = Date.now()
  // The first payment can succeed days after the purchase, so the period starts now.
  const period = kind === 'start' && plan && {periodEnd: addPeriods(now, 1, plan), periodStart: now}
  const startsNewPeriod =
    kind === 'upgrade' && current?.currentPeriodEndTimestamp !== purpose.periodEnd
  const subscription = {
    ...toSubscription({...purpose, ...period}, 'active'),
    ...(kind === 'renewal' &&
      current && {
        ...preserveScheduledChanges(current, purpose.planId),
        ...preserveNextInitiationFee(current, purpose.planId),
      }),
  }
  const roleId = kind === 'start' ? findInvitedRoleOfBuyer(world, purpose)?.id : undefined
  activateSubscription(database, groupId, userId, subscription, {
    ...buildPaymentChanges(database, intent, purpose),
    // Choosing a plan closes an open plan request; a renewal doesn't.
    ...(kind !== 'renewal' && {
      ...buildPlanRequestRemoval(groupId, userId),
      ...buildPlanNoticeRemoval(database, groupId, userId),
    }),
    ...(startsNewPeriod && {[firstDayPath(subscriptionId)]: null}),
    ...buildInvitedRoleChange(groupId, userId, roleId),
    [refusedAtPath(subscriptionId)]: null,
  })
}

function refundPayment(world: World, intent: Intent, purpose: MembershipPurpose) {
  const {database} = world
  const {kind, subscriptionId, userId} = purpose
  database.write(buildPaymentChanges(database, intent, purpose))
  refundIntent(database, intent)
  const isNewMembership = kind === 'start'
  if (isNewMembership) {
    database.write({[`${subscriptionsPath}/byUser/${userId}/${subscriptionId}`]: null})
  }
  const money = formatMoney(intent.amount, intent.currency)
  const moneyInJapanese = formatMoney(intent.amount, intent.currency, 'ja-JP')
  notifyPayer(world, purpose, {
    body: isNewMembership
      ? [
          `Your membership didn’t begin, so ${money} was refunded to you.`,
          `メンバーシップが開始されなかったため、${moneyInJapanese}を返金しました。`,
        ]
      : [
          `Your membership had ended already, so ${money} was refunded to you.`,
          `メンバーシップがすでに終了していたため、${moneyInJapanese}を返金しました。`,
        ],
    notificationType: 'Membership_TierChanged',
  })
}

/**
 * After a declined renewal, the user owes the plan of the new period, which may differ from the previous one.
 */
function markPastDue(
  world: World,
  intent: Intent,
  purpose: MembershipPurpose,
  current: Subscription,
) {
  const {database} = world
  const {communityId: groupId, planId, userId} = purpose
  const overdue = {
    ...current,
    ...preserveScheduledChanges(current, planId),
    currentPeriodEndTimestamp: purpose.periodEnd,
    currentPeriodStartTimestamp: purpose.periodStart,
    priceId: planId,
    status: 'past_due' as const,
  }
  const isFirstRefusal = current.status !== 'past_due'
  database.write({
    ...buildDebtChanges(database, intent, purpose),
    ...buildSubscriptionChanges(groupId, userId, overdue, 'past_due'),
    ...buildPlanRoleChanges(database, groupId, userId, {from: current.priceId, to: planId}),
    ...(isFirstRefusal && {[refusedAtPath(current.id)]: Date.now()}),
  })
  if (isFirstRefusal) notifyOfRefusal(world, purpose)
}

/** Applies a status change of a membership's payment intent. Applying the same status again has no effect. */
function applyMembershipIntent(world: World, intent: Intent, purpose: MembershipPurpose) {
  const {database} = world
  const {communityId: groupId, kind, subscriptionId, userId} = purpose
  const pendingPath = `${subscriptionsPath}/byUser/${userId}/${subscriptionId}`
  if (isPaid(database, purpose)) return
  const current = readSubscription(database, groupId, userId)
  if (intent.status === 'succeeded') {
    if (isStillValid(world, purpose, current))
      applySuccessfulPayment(world, intent, purpose, current)
    else refundPayment(world, intent, purpose)
  } else if (intent.status === 'canceled') {
    database.write({
      ...buildDebtRemoval(database, purpose),
      ...(kind === 'start' && {[pendingPath]: null}),
    })
  } else if (kind === 'start' && (intent.error || intent.status === 'requires_action')) {
    // The subscription is only a pending record until it is paid. Nothing is owed for it.
    database.write({[pendingPath]: toSubscription(purpose, 'incomplete')})
  } else if (kind === 'renewal' && intent.error && current) {
    markPastDue(world, intent, purpose, current)
  }
}

function notifyPayer(
  world: World,
  {communityId, userId}: MembershipPurpose,
  notice: Pick<AppNotification, 'body' | 'isVital' | 'notificationType'>,
) {
  const {communityName = '', iconUrl} = readGroup(world.database, communityId) ?? {}
  notifyPeople(world, {
    ...notice,
    channelId: 'miscellaneousImportant',
    communityId,
    deepLink: ZorviLinks.MyAccount_Payments(),
    inboxId: `membership_${communityId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    isMailedTo: () => true,
    isUnlimited: true,
    title: communityName,
    userIds: [userId],
  })
}

const notifyOfRefusal = (world: World, purpose: MembershipPurpose) =>
  notifyPayer(world, purpose, {
    body: [
      'Your payment didn’t go through. Update your payment info to continue your membership.',
      'お支払いが完了しませんでした。メンバーシップを続けるには、お支払い情報を更新してください。',
    ],
    isVital: true,
    notificationType: 'Membership_PastDue',
  })

export function onMembershipPaymentsChanged(world: World, paths: readonly (readonly string[])[]) {
  for (const intent of changedIntents(world.database, paths)) {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    if (purpose) applyMembershipIntent(world, intent, purpose)
  }
}

/**
 * Retries declined renewals with a new card, except disputed ones. Saving the card succeeded, so the user is
 * notified if the payment fails again.
 */
export function payOverdue(world: World, userId: string, paymentMethodId: string) {
  const {database} = world
  const isOverdue = (intent: Intent) => {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    return (
      isOpen(intent) &&
      purpose?.kind === 'renewal' &&
      purpose.userId === userId &&
      database.read(`disputes/${userId}/${purpose.paymentId}`) === null
    )
  }
  for (const intent of findIntents(database, isOverdue)) {
    const {error} = confirmIntent(database, intent, {offSession: true, paymentMethodId})
    if (error) notifyOfRefusal(world, intent.purpose as MembershipPurpose)
  }
}
