import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../database/Database.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {AppNotification} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import type {World} from '../World.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {
  clearDebt,
  isOpen,
  isPaid,
  purposeOf,
  recordDebt,
  recordPayment,
  recordRefund,
} from './charges.ts'
import {isExempt} from './exemptions.ts'
import {
  switchPlanRoles,
  closePlanRequest,
  removePlanNews,
  firstDayPath,
  activateSubscription,
  isChosen,
  isLive,
  readPlan,
  readSubscription,
  refusedAtPath,
  subscriptionsPath,
  toSubscription,
  writeSubscription,
} from './memberships.ts'
import type {Subscription} from './paymentRecords.ts'
import {addPeriods} from './periods.ts'
import {formatMoney} from './priceTexts.ts'
import {changedIntents, confirmIntent, findIntents, refundIntent} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'
import {findInvitedRoleOfBuyer, canBuyerJoin} from './buyerJoinRules.ts'

/** What was settled for the time after a payment holds, however late that comes. */
const preserveScheduledChanges = (
  {cancelAtPeriodEnd, nextPeriodPriceId}: Subscription,
  paidPlanId: string,
) => ({
  cancelAtPeriodEnd,
  nextPeriodPriceId: nextPeriodPriceId === paidPlanId ? undefined : nextPeriodPriceId,
})

/** The initiation fee that was settled for the next plan stays valid after a late payment for this one. */
const preserveNextInitiationFee = (
  {initiationFees, nextPeriodPriceId: nextId}: Subscription,
  paidId: string,
) =>
  nextId && nextId !== paidId && initiationFees?.[nextId] !== undefined
    ? {initiationFees: {[nextId]: initiationFees[nextId]}}
    : {}

/**
 * Whether what was paid is still wanted, however late the bank says yes: the door may have closed since, a
 * role may spare its holder, and another membership may have taken the place of this one.
 */
function isStillValid(world: World, purpose: MembershipPurpose, held: Subscription | null) {
  const {communityId: groupId, kind, subscriptionId, userId} = purpose
  if (kind !== 'start') return isLive(held) && held.id === subscriptionId
  if (isChosen(held) || isExempt(world.database, groupId, userId)) return false
  return canBuyerJoin(world, purpose)
}

/** The membership begins, goes on or changes, in one step with the payment's record. */
function startPaidPeriod(
  world: World,
  intent: Intent,
  purpose: MembershipPurpose,
  held: Subscription | null,
) {
  const {database} = world
  const {communityId: groupId, kind, subscriptionId, userId} = purpose
  const plan = readPlan(database, groupId, purpose.planId)
  const now = Date.now()
  // A first payment may come days after the purchase was begun: its time counts from now.
  const period = kind === 'start' && plan && {periodEnd: addPeriods(now, 1, plan), periodStart: now}
  const beginsAnew = kind === 'upgrade' && held?.currentPeriodEndTimestamp !== purpose.periodEnd
  const subscription = {
    ...toSubscription({...purpose, ...period}, 'active'),
    ...(kind === 'renewal' &&
      held && {
        ...preserveScheduledChanges(held, purpose.planId),
        ...preserveNextInitiationFee(held, purpose.planId),
      }),
  }
  const roleId = kind === 'start' && findInvitedRoleOfBuyer(world, purpose)?.id
  activateSubscription(database, groupId, userId, subscription, {
    ...recordPayment(database, intent, purpose),
    // Whoever chose a plan asks for no other; a renewal answers nobody's request.
    ...(kind !== 'renewal' && {
      ...closePlanRequest(groupId, userId),
      ...removePlanNews(database, groupId, userId),
    }),
    ...(beginsAnew && {[firstDayPath(subscriptionId)]: null}),
    ...(roleId && {[`communityRoleMembers/${groupId}/${roleId}/${userId}`]: true}),
    [refusedAtPath(subscriptionId)]: null,
  })
}

function refundPayment(world: World, intent: Intent, purpose: MembershipPurpose) {
  const {database} = world
  const {kind, subscriptionId, userId} = purpose
  database.write(recordPayment(database, intent, purpose))
  refundIntent(database, intent)
  const isBeginning = kind === 'start'
  database.write({
    ...recordRefund(database, intent, purpose),
    ...(isBeginning && {[`${subscriptionsPath}/byUser/${userId}/${subscriptionId}`]: null}),
  })
  const money = formatMoney(intent.amount, intent.currency)
  const moneyInJapanese = formatMoney(intent.amount, intent.currency, 'ja-JP')
  notifyPayer(world, purpose, {
    body: isBeginning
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

/** The renewal was refused: what is owed is the plan of the new period, be it another than before. */
function markPastDue(world: World, intent: Intent, purpose: MembershipPurpose, held: Subscription) {
  const {database} = world
  const {communityId: groupId, planId, userId} = purpose
  const overdue = {
    ...held,
    ...preserveScheduledChanges(held, planId),
    currentPeriodEndTimestamp: purpose.periodEnd,
    currentPeriodStartTimestamp: purpose.periodStart,
    priceId: planId,
    status: 'past_due' as const,
  }
  const isNews = held.status !== 'past_due'
  database.write({
    ...recordDebt(database, intent, purpose),
    ...writeSubscription(groupId, userId, overdue, 'past_due'),
    ...switchPlanRoles(database, groupId, userId, {from: held.priceId, to: planId}),
    ...(isNews && {[refusedAtPath(held.id)]: Date.now()}),
  })
  if (!isNews) return
  notifyPayer(world, purpose, {
    body: [
      'Your payment didn’t go through. Update your payment info to continue your membership.',
      'お支払いが完了しませんでした。メンバーシップを続けるには、お支払い情報を更新してください。',
    ],
    notificationType: 'Membership_PastDue',
  })
}

/** What the provider reports of a membership's payment. Told twice, it changes nothing more. */
function applyMembershipIntent(world: World, intent: Intent, purpose: MembershipPurpose) {
  const {database} = world
  const {communityId: groupId, kind, subscriptionId, userId} = purpose
  const pending = `${subscriptionsPath}/byUser/${userId}/${subscriptionId}`
  if (isPaid(database, purpose)) return
  const held = readSubscription(database, groupId, userId)
  if (intent.status === 'succeeded') {
    if (isStillValid(world, purpose, held)) startPaidPeriod(world, intent, purpose, held)
    else refundPayment(world, intent, purpose)
  } else if (intent.status === 'canceled') {
    database.write({...clearDebt(database, purpose), ...(kind === 'start' && {[pending]: null})})
  } else if (kind === 'start' && (intent.error || intent.status === 'requires_action')) {
    // Begun, and not a membership before it is paid.
    database.write({
      ...(intent.error && recordDebt(database, intent, purpose)),
      [pending]: toSubscription(purpose, 'incomplete'),
    })
  } else if (kind === 'renewal' && intent.error && held) {
    markPastDue(world, intent, purpose, held)
  }
}

function notifyPayer(
  world: World,
  {communityId, userId}: MembershipPurpose,
  news: Pick<AppNotification, 'body' | 'notificationType'>,
) {
  const {communityName = '', iconUrl} = readGroup(world.database, communityId) ?? {}
  notifyPeople(world, {
    ...news,
    channelId: 'miscellaneousImportant',
    communityId,
    deepLink: ZorviLinks.MyAccount_Payments(),
    inboxId: `membership_${communityId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    title: communityName,
    userIds: [userId],
  })
}

export function onMembershipPaymentsChanged(world: World, paths: readonly (readonly string[])[]) {
  for (const intent of changedIntents(world.database, paths)) {
    const purpose = purposeOf<MembershipPurpose>(intent, 'groupMembership')
    if (purpose) applyMembershipIntent(world, intent, purpose)
  }
}

/** A renewal that the last card refused is paid as soon as there is a new one, unless it is disputed. */
export function payOverdue(database: Database, userId: string, paymentMethodId: string) {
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
    confirmIntent(database, intent, {offSession: true, paymentMethodId})
  }
}
