import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {handleEach} from '../handleEach.ts'
import {zoneOfGroup} from '../records/groups.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'
import {cancelAbandonedPurchases, cancelPurchases} from './buyMembership.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {cancelDebts, chargeSavedCard} from './charges.ts'
import {exemptPath} from './exemptions.ts'
import {findTrialEnd, readTrialOverrideEnd} from './freeTrial.ts'
import {findMembershipPhase, isTrial, mayBeDue, readFacts, readTerms} from './membershipPhases.ts'
import type {MembershipFacts, MembershipPhase} from './membershipPhases.ts'
import {
  activateSubscription,
  firstDayPath,
  isLive,
  membershipStatusPath,
  readInitiationFee,
  readSubscription,
  refusedAtPath,
  buildPlanNoticeRemoval,
  subscriptionsPath,
  buildPlanRoleChanges,
  toMembershipStatus,
  toSubscription,
  buildSubscriptionChanges,
} from './memberships.ts'
import {readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from './paymentRecords.ts'
import {findNextPeriod, isWholeMonthsAfter} from './periods.ts'
import {notifyOfPlan} from './planNotices.ts'
import {notifyEachToChoosePlan} from './remindOfDues.ts'
import type {DuesReason} from './remindOfDues.ts'

type Member = MembershipFacts & {groupId: string; userId: string}

/**
 * The database changes and notifications that result from a phase. They are collected, so that many members
 * are updated in one write.
 */
type Outcome = {changes?: Record<string, unknown>; duesReason?: DuesReason; notify?: () => void}

/** Returns the changes that start a free trial, and remove notices that asked the user to choose a plan. */
function buildTrialChanges(database: Database, groupId: string, userId: string, end: number) {
  const now = Date.now()
  const membershipStatus: MembershipStatus = {
    currentPeriodEndTimestamp: end,
    currentPeriodStartTimestamp: now,
    status: 'trialing',
    timestampLastUpdate: now,
  }
  return {
    ...buildPlanNoticeRemoval(database, groupId, userId),
    [membershipStatusPath(groupId, userId)]: membershipStatus,
  }
}

/** Ends a membership, with the roles of its plan and its debts. */
function endMembership(
  database: Database,
  {groupId, subscription, userId}: Pick<Member, 'groupId' | 'subscription' | 'userId'>,
  status: 'canceled' | 'unpaid',
): Outcome {
  if (!subscription) return {}
  cancelDebts(database, subscription.id)
  const isVoluntary = readPaymentSettings(database, groupId).membershipType === 'supporting'
  const membershipStatus = status === 'canceled' ? 'canceled_unpaid' : 'past_due_unpaid'
  const trialEnd = readTrialOverrideEnd(database, groupId, userId)
  const changes: Record<string, unknown> = {
    ...buildSubscriptionChanges(groupId, userId, {...subscription, status}, membershipStatus),
    // A trial extension from an admin can last longer than the plan.
    ...(trialEnd > Date.now() && buildTrialChanges(database, groupId, userId, trialEnd)),
    // Where membership is voluntary, former supporters owe nothing and can subscribe again.
    ...(isVoluntary && {[membershipStatusPath(groupId, userId)]: null}),
    ...buildPlanRoleChanges(database, groupId, userId, {from: subscription.priceId}),
    [refusedAtPath(subscription.id)]: null,
  }
  return {changes}
}

/** Cancels the subscription of a user who leaves the group. The paid period stays valid if they rejoin. */
export function cancelOnLeaving(database: Database, groupId: string, userId: string) {
  const current = readSubscription(database, groupId, userId)
  if (!isLive(current)) return
  if (current.status === 'past_due') {
    const outcome = endMembership(database, {groupId, subscription: current, userId}, 'canceled')
    database.write(outcome.changes ?? {})
    return
  }
  // Plans without a recurring price continue.
  const plans = readPaymentSettings(database, groupId).membershipPlans
  const isPaidPlan = Boolean(plans?.[current.priceId]?.price?.amountInCents)
  const subscription = {
    ...current,
    cancelAtPeriodEnd: isPaidPlan || current.cancelAtPeriodEnd,
    nextPeriodPriceId: undefined,
  }
  const status = subscription.cancelAtPeriodEnd ? 'canceled_user' : 'active'
  database.write(buildSubscriptionChanges(groupId, userId, subscription, status))
}

function renewMembership(
  database: Database,
  {groupId, plan, subscription, userId}: Member,
  now: number,
): Outcome {
  if (!plan || !subscription) return {}
  const period = beginPeriod(database, {plan, subscription}, now)
  const fee = readInitiationFee(database, groupId, {plan, subscription})
  const amount = (plan.price?.amountInCents ?? 0) + fee
  const purpose = {
    ...period,
    communityId: groupId,
    kind: 'renewal' as const,
    planId: plan.id,
    source: subscription.source,
    subscriptionId: subscription.id,
    type: 'groupMembership' as const,
    userId,
  }
  if (amount === 0) {
    activateSubscription(database, groupId, userId, toSubscription(purpose, 'active'))
  } else {
    const currency = plan.price?.currency ?? 'usd'
    chargeSavedCard<MembershipPurpose>(database, {...purpose, amount, currency, offSession: true})
  }
  return {}
}

/**
 * The day from which periods are counted: the first paid day, or the end of the current period if that isn't
 * whole months later.
 */
function findFirstDay(database: Database, subscription: Subscription) {
  const {currentPeriodEndTimestamp: end, currentPeriodStartTimestamp: start} = subscription
  const firstDay = database.read<number>(firstDayPath(subscription.id)) ?? start
  return subscription.status !== 'trialing' && isWholeMonthsAfter(firstDay, end) ? firstDay : end
}

/** Finds the next period, and stores the day from which periods are counted. */
function beginPeriod(
  database: Database,
  {plan, subscription}: {plan: Plan; subscription: Subscription},
  now: number,
) {
  const firstDay = findFirstDay(database, subscription)
  database.write({[firstDayPath(subscription.id)]: firstDay})
  const end = subscription.currentPeriodEndTimestamp
  return findNextPeriod({end, firstDay, plan}, now)
}

/** Pauses a user's membership and cancels their debts, because they have an exempt role. */
function pauseForExemption(
  database: Database,
  {groupId, membershipStatus, subscription, userId}: Member,
): Outcome {
  cancelPurchases(database, groupId, userId)
  if (!isLive(subscription)) {
    const exemptionChanges = membershipStatus
      ? {[`${membershipStatusPath(groupId, userId)}/status`]: 'paused'}
      : {[exemptPath(groupId, userId)]: true}
    return {changes: {...exemptionChanges, ...buildPlanNoticeRemoval(database, groupId, userId)}}
  }
  cancelDebts(database, subscription.id)
  const paused: Subscription = {
    ...subscription,
    // An overdue period was never paid, so none of it remains for later.
    ...(subscription.status === 'past_due' && {
      currentPeriodEndTimestamp: subscription.currentPeriodStartTimestamp,
      status: 'active',
    }),
    paused: true,
  }
  return {
    changes: {
      ...buildSubscriptionChanges(groupId, userId, paused, 'paused'),
      ...buildPlanNoticeRemoval(database, groupId, userId),
    },
  }
}

/** The time between the notification that payments resume and the next charge. */
const noticePeriod = 3 * DAY

/**
 * Ends the pause of a subscription. The exempt time isn't charged: a new period starts after the notice
 * period.
 */
function resumeSubscription({plan, subscription}: Member): Subscription | null {
  if (!isLive(subscription)) return null
  const {paused: _, ...resumed} = subscription
  const {cancelAtPeriodEnd, currentPeriodEndTimestamp: end} = resumed
  if (!plan || cancelAtPeriodEnd || end > Date.now()) return resumed
  const start = Date.now() + noticePeriod
  return {...resumed, currentPeriodEndTimestamp: start, currentPeriodStartTimestamp: start}
}

/** Notifies a user whose exemption has ended of the upcoming charge. */
function notifyOfResumedPlan(
  world: World,
  {groupId, isMember, plan, userId}: Member,
  current: Subscription,
) {
  const {database} = world
  if (current.cancelAtPeriodEnd || !isMember || !plan?.active) return
  const fee = readInitiationFee(database, groupId, {plan, subscription: current})
  if (!plan.price?.amountInCents && !fee) return
  notifyOfPlan(world, groupId, {
    fee,
    plan,
    reason: current.status === 'trialing' ? 'chosen' : 'resumed',
    startsAt: current.currentPeriodEndTimestamp,
    userIds: [userId],
    zone: zoneOfReader(database, userId) ?? zoneOfGroup(database, groupId),
  })
}

/**
 * Resumes the subscription of a user who is no longer exempt, or gives them a free trial or the rest of
 * theirs.
 */
function endExemption(world: World, member: Member): Outcome {
  const {database} = world
  const {groupId, isMember, isRequired, membershipStatus, userId} = member
  const now = Date.now()
  const current = resumeSubscription(member)
  const isOver = current?.cancelAtPeriodEnd === true && current.currentPeriodEndTimestamp <= now
  if (current && !isOver) {
    return {
      changes: buildSubscriptionChanges(groupId, userId, current, toMembershipStatus(current)),
      // Canceled subscriptions won't renew, and the user may have canceled long ago, so they are asked to
      // choose a plan.
      ...(current.cancelAtPeriodEnd && isRequired && {duesReason: {type: 'exemption'}}),
      notify: () => notifyOfResumedPlan(world, member, current),
    }
  }
  const path = membershipStatusPath(groupId, userId)
  const exemptionChanges = {
    ...endMembership(database, {groupId, subscription: current, userId}, 'canceled').changes,
    [exemptPath(groupId, userId)]: null,
  }
  if (!isRequired || (!isMember && !membershipStatus))
    return {changes: {...exemptionChanges, [path]: null}}
  const remainingTrialEnd =
    (!membershipStatus?.priceId && membershipStatus?.currentPeriodEndTimestamp) || 0
  const end = Math.max(remainingTrialEnd, findTrialEnd(database, groupId, userId, {since: now}))
  const isInTrial = end > now
  const changed: MembershipStatus = {
    currentPeriodStartTimestamp: now,
    timestampLastUpdate: now,
    ...membershipStatus,
    currentPeriodEndTimestamp: isInTrial
      ? end
      : (membershipStatus?.currentPeriodEndTimestamp ?? now),
    status: isInTrial ? 'trialing' : 'canceled_unpaid',
  }
  const zone = zoneOfReader(database, userId) ?? zoneOfGroup(database, groupId)
  return {
    changes: {...exemptionChanges, [path]: changed},
    duesReason: isInTrial
      ? {trialEnd: end, type: 'exemptionBeforeTrial', zone}
      : {type: 'exemption'},
  }
}

/** Starts the free trial of a new member if the group requires a membership and offers a trial. */
function beginTrial(database: Database, {groupId, userId}: Member): Outcome {
  const end = findTrialEnd(database, groupId, userId)
  return end > Date.now() ? {changes: buildTrialChanges(database, groupId, userId, end)} : {}
}

const phaseHandlers: Readonly<
  Record<MembershipPhase, ((world: World, member: Member, now: number) => Outcome) | null>
> = {
  canceled: ({database}, member) => endMembership(database, member, 'canceled'),
  due: ({database}, member, now) => renewMembership(database, member, now),
  exemptionEnded: endExemption,
  exemptionStarted: ({database}, member) => pauseForExemption(database, member),
  newMember: ({database}, member) => beginTrial(database, member),
  planDeleted: ({database}, member) => ({
    ...endMembership(database, member, 'canceled'),
    duesReason: {type: 'plan'},
  }),
  trialEnded: (_, {groupId, userId}, now) => ({
    changes: {
      [`${membershipStatusPath(groupId, userId)}/status`]: 'trial_expired',
      [`${membershipStatusPath(groupId, userId)}/timestampLastUpdate`]: now,
    },
    duesReason: {type: 'trial'},
  }),
  unchanged: null,
  unpaid: ({database}, member) => ({
    ...endMembership(database, member, 'unpaid'),
    duesReason: {type: 'membership'},
  }),
}

function applyOutcomes(
  world: World,
  groupId: string,
  outcomes: readonly (Outcome & {userId: string})[],
) {
  const changes = Object.assign({}, ...outcomes.map(one => one.changes)) as Record<string, unknown>
  if (Object.keys(changes).length > 0) world.database.write(changes)
  for (const {notify} of outcomes) notify?.()
  notifyEachToChoosePlan(world, groupId, outcomes)
}

/**
 * Updates the memberships of some users in a group. Without `now`, only changed records are applied: nobody
 * is charged, and no trial or membership ends. `budget` limits how many are updated.
 */
export function updateMemberships(
  world: World,
  groupId: string,
  userIds: Iterable<string>,
  {budget = {left: Infinity}, now}: {budget?: {left: number}; now?: number} = {},
) {
  const terms = readTerms(world.database, groupId)
  const outcomes: (Outcome & {userId: string})[] = []
  try {
    handleEach(userIds, userId => {
      if (budget.left === 0) return
      const facts = readFacts(world.database, terms, userId)
      const step = phaseHandlers[findMembershipPhase(facts, now)]
      if (!step) return
      const member = {...facts, groupId, userId}
      outcomes.push({...step(world, member, now ?? Date.now()), userId})
      budget.left -= 1
    })
  } finally {
    applyOutcomes(world, groupId, outcomes)
  }
}

/**
 * Ends trials, and renews or ends memberships that are due. `limit` is the maximum number of subscriptions
 * per run; the next run continues.
 */
export function processDueMemberships(world: World, now = Date.now(), limit = Infinity) {
  const {database} = world
  cancelAbandonedPurchases(database, now)
  const list = <Item>(name: string) =>
    Object.entries(
      database.read<Record<string, Record<string, Item>>>(`${subscriptionsPath}/${name}`) ?? {},
    )
  const budget = {left: limit}
  const updateSubscribers = () =>
    handleEach(list<Subscription>('byGroup'), ([groupId, subscriptions]) => {
      const userIds = Object.keys(subscriptions).filter(id => mayBeDue(subscriptions[id]!, now))
      if (userIds.length > 0) updateMemberships(world, groupId, userIds, {budget, now})
    })
  const endTrials = () =>
    handleEach(list<MembershipStatus>('membershipStatus'), ([groupId, statuses]) => {
      const userIds = Object.keys(statuses).filter(id => isTrial(statuses[id]!))
      if (userIds.length > 0) updateMemberships(world, groupId, userIds, {now})
    })
  handleEach([updateSubscribers, endTrials], update => update())
}
