import {zoneOfGroup} from '../records/groups.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import {findMember} from '../records/membership.ts'
import type {World} from '../World.ts'
import {isLive, readInitiationFee, readSubscription, lockInitiationFee} from './memberships.ts'
import {readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'
import type {Plan, Subscription} from './paymentRecords.ts'
import {notifyOfPlan} from './planNews.ts'
import type {PlanNews} from './planNews.ts'

const root = 'stripe/subscriptions'
const assignmentPath = (groupId: string, userId: string) =>
  `${root}/membershipPlanAssignments/${groupId}/${userId}`

/**
 * Whom an admin puts on another plan pays it from the next period on: nothing is charged today, and a
 * cancelled membership stays cancelled. Those who pay nothing yet are offered the plan alone.
 */
export function applyPlanAssignments(world: World, groupId: string, userIds: readonly string[]) {
  const {database} = world
  const plans = readPaymentSettings(database, groupId).membershipPlans ?? {}
  const changes: Record<string, unknown> = {}
  const told = new Map<string, PlanNews>()
  const tell = (userId: string, plan: Plan, way: PlanNews['way'], held?: Subscription) => {
    const startsAt = held?.currentPeriodEndTimestamp
    const fee = held && readInitiationFee(database, groupId, {plan, subscription: held})
    const zone = (startsAt && zoneOfReader(database, userId)) || zoneOfGroup(database, groupId)
    const key = [plan.id, way, startsAt, fee, zone].join()
    const news = told.get(key) ?? {fee, plan, startsAt, userIds: [], way, zone}
    news.userIds.push(userId)
    told.set(key, news)
  }
  for (const userId of userIds) {
    const plan = plans[readAssignedPlanId(database, groupId, userId) ?? '']
    const subscription = readSubscription(database, groupId, userId)
    // Deleted while an admin chose it: the member would be offered nothing else.
    if (plan && !plan.active) changes[assignmentPath(groupId, userId)] = null
    if (!plan?.active) continue
    if (!isLive(subscription)) {
      tell(userId, plan, findMember(database, groupId, userId) ? 'offered' : 'invited')
      continue
    }
    const isHeld = subscription.priceId === plan.id
    const paths = [`byGroup/${groupId}/${userId}`, `byUser/${userId}/${subscription.id}`]
    // Who asked for the plan has read its fee; whom an admin moves unasked never agreed to one.
    const moved = isHeld
      ? subscription
      : {...subscription, ...lockInitiationFee(subscription, plan.id, 0)}
    for (const path of paths)
      changes[`${root}/${path}/initiationFees`] = moved.initiationFees ?? null
    if (subscription.cancelAtPeriodEnd) continue
    if (isHeld) changes[assignmentPath(groupId, userId)] = null
    const nextPlanId = isHeld ? undefined : plan.id
    if (subscription.nextPeriodPriceId === nextPlanId) continue
    for (const path of paths) changes[`${root}/${path}/nextPeriodPriceId`] = nextPlanId ?? null
    // Whoever is exempt pays nothing, and hears of the price once that ends.
    if (!subscription.paused) tell(userId, plan, nextPlanId ? 'moved' : 'kept', moved)
  }
  if (Object.keys(changes).length > 0) database.write(changes)
  for (const news of told.values()) notifyOfPlan(world, groupId, news)
}
