import type {Database} from '../database/Database.ts'
import {zoneOfGroup} from '../records/groups.ts'
import {findMember, readRoleMemberIds, readRoles} from '../records/membership.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import type {World} from '../World.ts'
import {cancelDebts} from './charges.ts'
import {
  firstDayPath,
  isLive,
  readPlan,
  readSubscription,
  standingPath,
  statusOf,
  writeSubscription,
} from './memberships.ts'
import type {MembershipStatus, Subscription} from './paymentRecords.ts'
import {addPeriods} from './periods.ts'
import {tellOfPlan} from './planNews.ts'

/** The roles whose holders need not pay, with those who hold them. */
const readExemptRoles = (database: Database, groupId: string) =>
  readRoles(database, groupId)
    .filter(({benefits}) => benefits?.paidMembershipExempt)
    .map(({id}) => ({id, userIds: new Set(readRoleMemberIds(database, groupId, id))}))

export const isExempt = (database: Database, groupId: string, userId: string) =>
  readExemptRoles(database, groupId).some(({userIds}) => userIds.has(userId))

/** What passed while nothing was due is not charged afterwards: the present period is a gift. */
function resume(database: Database, groupId: string, {paused: _, ...subscription}: Subscription) {
  const {cancelAtPeriodEnd, currentPeriodEndTimestamp: end, priceId} = subscription
  const plan = readPlan(database, groupId, priceId)
  const now = Date.now()
  if (!plan || cancelAtPeriodEnd || end > now) return subscription
  const firstDay = database.read<number>(firstDayPath(subscription.id)) ?? end
  let count = 1
  while (addPeriods(firstDay, count, plan) <= now) count += 1
  return {
    ...subscription,
    currentPeriodEndTimestamp: addPeriods(firstDay, count, plan),
    currentPeriodStartTimestamp: addPeriods(firstDay, count - 1, plan),
  }
}

/** Where somebody stands without a plan: what is due to come waits while they are spared. */
function findStanding(
  isSpared: boolean,
  {currentPeriodEndTimestamp = 0, priceId}: MembershipStatus,
) {
  if (isSpared) return 'paused'
  if (priceId) return 'canceled_unpaid'
  return currentPeriodEndTimestamp > Date.now() ? 'trialing' : 'trial_expired'
}

type ExemptRoles = ReturnType<typeof readExemptRoles>

/** A role that the plan itself brings spares nobody the plan's price. */
function isSparedOf(
  database: Database,
  groupId: string,
  userId: string,
  {priceId, roles}: {priceId: string; roles: ExemptRoles},
) {
  const brought = readPlan(database, groupId, priceId)?.roleIds ?? {}
  return roles.some(({id, userIds}) => userIds.has(userId) && !brought[id])
}

/** Nothing is charged from now on, and nothing is owed. */
function pause(database: Database, groupId: string, userId: string, subscription: Subscription) {
  cancelDebts(database, subscription.id)
  const status = subscription.status === 'past_due' ? 'active' : subscription.status
  return writeSubscription(groupId, userId, {...subscription, paused: true, status}, 'paused')
}

/** Whoever buys a plan that they need not pay for has chosen to do so once, and not for every month. */
export function spareBuyer(database: Database, groupId: string, userId: string) {
  const subscription = readSubscription(database, groupId, userId)
  if (!isLive(subscription) || subscription.paused) return
  const {priceId} = subscription
  const roles = readExemptRoles(database, groupId)
  if (isSparedOf(database, groupId, userId, {priceId, roles})) {
    database.write(pause(database, groupId, userId, subscription))
  }
}

/** Nobody finds out from their bank that their role spares them no longer. */
function tellOfDues(world: World, groupId: string, userId: string, subscription: Subscription) {
  const {database} = world
  const {cancelAtPeriodEnd, currentPeriodEndTimestamp: end} = subscription
  const plan = readPlan(database, groupId, subscription.nextPeriodPriceId || subscription.priceId)
  const isCharged = !cancelAtPeriodEnd && plan?.active && plan.price?.amountInCents
  if (!isCharged || !findMember(database, groupId, userId)) return
  const zone = zoneOfReader(database, userId) ?? zoneOfGroup(database, groupId)
  const startsAt = Math.max(end, Date.now())
  tellOfPlan(world, groupId, {plan, startsAt, userIds: [userId], way: 'resumed', zone})
}

/** Whoever comes to hold an exempt role is charged no more; whoever loses it pays again. */
export function followExemptions(world: World, groupId: string) {
  const {database} = world
  const root = 'stripe/subscriptions'
  const subscriptions = Object.entries(
    database.read<Record<string, Subscription>>(`${root}/byGroup/${groupId}`) ?? {},
  )
  const standings = Object.entries(
    database.read<Record<string, MembershipStatus>>(`${root}/membershipStatus/${groupId}`) ?? {},
  )
  if (standings.length === 0) return
  const roles = readExemptRoles(database, groupId)
  const payers = new Set(subscriptions.flatMap(([userId, one]) => (isLive(one) ? userId : [])))
  const others = standings.map(([userId, standing]) => {
    const isSpared = roles.some(({userIds}) => userIds.has(userId))
    if (payers.has(userId) || isSpared === (standing.status === 'paused')) return {}
    return {[`${standingPath(groupId, userId)}/status`]: findStanding(isSpared, standing)}
  })
  const payingAgain: [string, Subscription][] = []
  const changes = subscriptions.map(([userId, subscription]) => {
    if (!isLive(subscription)) return {}
    const {priceId} = subscription
    const isSpared = isSparedOf(database, groupId, userId, {priceId, roles})
    if (isSpared === Boolean(subscription.paused)) return {}
    if (isSpared) return pause(database, groupId, userId, subscription)
    const resumed = resume(database, groupId, subscription)
    payingAgain.push([userId, resumed])
    return writeSubscription(groupId, userId, resumed, statusOf(resumed))
  })
  const all = Object.assign({}, ...changes, ...others) as Record<string, unknown>
  if (Object.keys(all).length > 0) database.write(all)
  for (const [userId, subscription] of payingAgain) {
    tellOfDues(world, groupId, userId, subscription)
  }
}
