import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {zoneOfGroup} from '../records/groups.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'
import {cancelPurchases, cancelAbandonedPurchases} from './buyMembership.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {cancelDebts, chargeSavedCard} from './charges.ts'
import {exemptPath} from './exemptions.ts'
import {readTrialOverrideEnd, findTrialEnd} from './freeTrial.ts'
import {findMembershipPhase, isTrial, mayBeDue, readFacts, readTerms} from './membershipPhases.ts'
import type {MembershipFacts, MembershipPhase} from './membershipPhases.ts'
import {
  switchPlanRoles,
  firstDayPath,
  removePlanNews,
  activateSubscription,
  isLive,
  readInitiationFee,
  readSubscription,
  refusedAtPath,
  membershipStatusPath,
  toMembershipStatus,
  subscriptionsPath,
  toSubscription,
  writeSubscription,
} from './memberships.ts'
import {readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from './paymentRecords.ts'
import {findNextPeriod, isWholeMonthsAfter} from './periods.ts'
import {notifyOfPlan} from './planNews.ts'
import {notifyToChoosePlan} from './remindOfDues.ts'
import type {DuesReason} from './remindOfDues.ts'

type Member = MembershipFacts & {groupId: string; userId: string}

/** What a phase leaves to be written and told: for many members in one step. */
type Outcome = {changes?: Record<string, unknown>; ending?: DuesReason; tell?: () => void}

/** Until it ends nobody has to choose a plan, whatever they were told before. */
function startTrial(database: Database, groupId: string, userId: string, end: number) {
  const now = Date.now()
  const standing: MembershipStatus = {
    currentPeriodEndTimestamp: end,
    currentPeriodStartTimestamp: now,
    status: 'trialing',
    timestampLastUpdate: now,
  }
  return {
    ...removePlanNews(database, groupId, userId),
    [membershipStatusPath(groupId, userId)]: standing,
  }
}

/** The membership is over: the roles that it brought go with it, and so does what was owed. */
function endMembership(
  database: Database,
  {groupId, subscription, userId}: Pick<Member, 'groupId' | 'subscription' | 'userId'>,
  status: 'canceled' | 'unpaid',
): Outcome {
  if (!subscription) return {}
  cancelDebts(database, subscription.id)
  const isVoluntary = readPaymentSettings(database, groupId).membershipType === 'supporting'
  const standing = status === 'canceled' ? 'canceled_unpaid' : 'past_due_unpaid'
  const trialEnd = readTrialOverrideEnd(database, groupId, userId)
  const changes: Record<string, unknown> = {
    ...writeSubscription(groupId, userId, {...subscription, status}, standing),
    // Free days that a leader gave outlast a plan that ends before them.
    ...(trialEnd > Date.now() && startTrial(database, groupId, userId, trialEnd)),
    // Who supports a group no more is a member like all others, who owes nothing and may begin again.
    ...(isVoluntary && {[membershipStatusPath(groupId, userId)]: null}),
    ...switchPlanRoles(database, groupId, userId, {from: subscription.priceId}),
    [refusedAtPath(subscription.id)]: null,
  }
  return {changes}
}

/** Whoever leaves keeps what is paid, should they come back, and pays nothing more unasked. */
export function cancelOnLeaving(database: Database, groupId: string, userId: string) {
  const held = readSubscription(database, groupId, userId)
  if (!isLive(held)) return
  if (held.status === 'past_due') {
    const ended = endMembership(database, {groupId, subscription: held, userId}, 'canceled')
    database.write(ended.changes ?? {})
    return
  }
  // A plan without a price of its own goes on for nothing.
  const plans = readPaymentSettings(database, groupId).membershipPlans
  const costs = Boolean(plans?.[held.priceId]?.price?.amountInCents)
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

/** The first day that was paid for, or the end of the period where that was settled in another way. */
function findFirstDay(database: Database, subscription: Subscription) {
  const {currentPeriodEndTimestamp: end, currentPeriodStartTimestamp: start} = subscription
  const firstDay = database.read<number>(firstDayPath(subscription.id)) ?? start
  return subscription.status !== 'trialing' && isWholeMonthsAfter(firstDay, end) ? firstDay : end
}

/** The next period; the day from which it is counted stays known. */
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

/** Nothing is charged from now on, and nothing is owed. */
function pauseForExemption(
  database: Database,
  {groupId, standing, subscription, userId}: Member,
): Outcome {
  cancelPurchases(database, groupId, userId)
  if (!isLive(subscription)) {
    const mark = standing
      ? {[`${membershipStatusPath(groupId, userId)}/status`]: 'paused'}
      : {[exemptPath(groupId, userId)]: true}
    return {changes: {...mark, ...removePlanNews(database, groupId, userId)}}
  }
  cancelDebts(database, subscription.id)
  const paused: Subscription = {
    ...subscription,
    // The period that is owed was never paid: nothing of it is left for later.
    ...(subscription.status === 'past_due' && {
      currentPeriodEndTimestamp: subscription.currentPeriodStartTimestamp,
      status: 'active',
    }),
    paused: true,
  }
  return {
    changes: {
      ...writeSubscription(groupId, userId, paused, 'paused'),
      ...removePlanNews(database, groupId, userId),
    },
  }
}

/** Between the word that somebody pays again and the day on which they do. */
const noticePeriod = 3 * DAY

/** What passed while nothing was due is not charged afterwards: a new period begins, once they know of it. */
function resumeSubscription({plan, subscription}: Member): Subscription | null {
  if (!isLive(subscription)) return null
  const {paused: _, ...resumed} = subscription
  const {cancelAtPeriodEnd, currentPeriodEndTimestamp: end} = resumed
  if (!plan || cancelAtPeriodEnd || end > Date.now()) return resumed
  const start = Date.now() + noticePeriod
  return {...resumed, currentPeriodEndTimestamp: start, currentPeriodStartTimestamp: start}
}

/** Nobody finds out from their bank that their role spares them no longer. */
function notifyOfResumedPlan(
  world: World,
  {groupId, isMember, plan, userId}: Member,
  held: Subscription,
) {
  const {database} = world
  if (held.cancelAtPeriodEnd || !isMember || !plan?.active) return
  const fee = readInitiationFee(database, groupId, {plan, subscription: held})
  if (!plan.price?.amountInCents && !fee) return
  notifyOfPlan(world, groupId, {
    fee,
    plan,
    startsAt: held.currentPeriodEndTimestamp,
    userIds: [userId],
    way: held.status === 'trialing' ? 'chosen' : 'resumed',
    zone: zoneOfReader(database, userId) ?? zoneOfGroup(database, groupId),
  })
}

/** Whoever was exempt has the trial that others had, or what is left of their own. */
function endExemption(world: World, member: Member): Outcome {
  const {database} = world
  const {groupId, isMember, isRequired, standing, userId} = member
  const now = Date.now()
  const held = resumeSubscription(member)
  const isOver = held?.cancelAtPeriodEnd === true && held.currentPeriodEndTimestamp <= now
  if (held && !isOver) {
    return {
      changes: writeSubscription(groupId, userId, held, toMembershipStatus(held)),
      // They may have canceled years ago, and had no reason to think of it while they were exempt.
      ...(held.cancelAtPeriodEnd && isRequired && {ending: {what: 'exemption'}}),
      tell: () => notifyOfResumedPlan(world, member, held),
    }
  }
  const path = membershipStatusPath(groupId, userId)
  const mark = {
    ...endMembership(database, {groupId, subscription: held, userId}, 'canceled').changes,
    [exemptPath(groupId, userId)]: null,
  }
  if (!isRequired || (!isMember && !standing)) return {changes: {...mark, [path]: null}}
  const rest = (!standing?.priceId && standing?.currentPeriodEndTimestamp) || 0
  const end = Math.max(rest, findTrialEnd(database, groupId, userId, {since: now}))
  const isInTrial = end > now
  const changed: MembershipStatus = {
    currentPeriodStartTimestamp: now,
    timestampLastUpdate: now,
    ...standing,
    currentPeriodEndTimestamp: isInTrial ? end : (standing?.currentPeriodEndTimestamp ?? now),
    status: isInTrial ? 'trialing' : 'canceled_unpaid',
  }
  const zone = zoneOfReader(database, userId) ?? zoneOfGroup(database, groupId)
  return {
    changes: {...mark, [path]: changed},
    ending: isInTrial ? {trialEnd: end, what: 'exemptionBeforeTrial', zone} : {what: 'exemption'},
  }
}

/** Whoever joins a group that asks for a membership begins with its free trial, if there is one. */
function beginTrial(database: Database, {groupId, userId}: Member): Outcome {
  const end = findTrialEnd(database, groupId, userId)
  return end > Date.now() ? {changes: startTrial(database, groupId, userId, end)} : {}
}

/** What each phase brings; "settled" is where nothing has to happen. */
const phaseHandlers: Readonly<
  Record<MembershipPhase, ((world: World, member: Member, now: number) => Outcome) | null>
> = {
  canceled: ({database}, member) => endMembership(database, member, 'canceled'),
  due: ({database}, member, now) => renewMembership(database, member, now),
  exempt: ({database}, member) => pauseForExemption(database, member),
  exemptNoMore: endExemption,
  newcomer: ({database}, member) => beginTrial(database, member),
  planGone: ({database}, member) => ({
    ...endMembership(database, member, 'canceled'),
    ending: {what: 'plan'},
  }),
  settled: null,
  trialOver: (_, {groupId, userId}, now) => ({
    changes: {
      [`${membershipStatusPath(groupId, userId)}/status`]: 'trial_expired',
      [`${membershipStatusPath(groupId, userId)}/timestampLastUpdate`]: now,
    },
    ending: {what: 'trial'},
  }),
  unpaid: ({database}, member) => ({
    ...endMembership(database, member, 'unpaid'),
    ending: {what: 'membership'},
  }),
}

/** Does what is to be done now for some of a group's people; without a time, nobody is billed. */
export function updateMemberships(
  world: World,
  groupId: string,
  userIds: Iterable<string>,
  {most = Infinity, now}: {most?: number; now?: number} = {},
) {
  const terms = readTerms(world.database, groupId)
  const outcomes: (Outcome & {userId: string})[] = []
  for (const userId of userIds) {
    if (outcomes.length >= most) break
    const facts = readFacts(world.database, terms, userId)
    const step = phaseHandlers[findMembershipPhase(facts, now)]
    if (!step) continue
    const member = {...facts, groupId, userId}
    outcomes.push({...step(world, member, now ?? Date.now()), userId})
  }
  const changes = Object.assign({}, ...outcomes.map(one => one.changes)) as Record<string, unknown>
  if (Object.keys(changes).length > 0) world.database.write(changes)
  for (const {tell} of outcomes) tell?.()
  const told = Map.groupBy(outcomes, ({ending}) => JSON.stringify(ending))
  for (const alike of told.values()) {
    const userIds = alike.map(({userId}) => userId)
    if (alike[0]?.ending) notifyToChoosePlan(world, groupId, userIds, alike[0].ending)
  }
  return outcomes.length
}

/**
 * Brings all memberships up to the given time: trials end, periods are renewed or lapse. Where no more
 * than so many are dealt with at once, the next run goes on.
 */
export function processDueMemberships(world: World, now = Date.now(), most = Infinity) {
  const {database} = world
  cancelAbandonedPurchases(database, now)
  const list = <Item>(name: string) =>
    Object.entries(
      database.read<Record<string, Record<string, Item>>>(`${subscriptionsPath}/${name}`) ?? {},
    )
  let left = most
  for (const [groupId, subscriptions] of list<Subscription>('byGroup')) {
    const userIds = Object.keys(subscriptions).filter(id => mayBeDue(subscriptions[id]!, now))
    if (userIds.length > 0) left -= updateMemberships(world, groupId, userIds, {most: left, now})
  }
  for (const [groupId, standings] of list<MembershipStatus>('membershipStatus')) {
    const userIds = Object.keys(standings).filter(id => isTrial(standings[id]!))
    if (userIds.length > 0) updateMemberships(world, groupId, userIds, {now})
  }
}
