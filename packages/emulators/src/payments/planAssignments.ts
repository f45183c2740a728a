import {zoneOfGroup} from '../records/groups.ts'
import {zoneOfReader} from '../records/readerZone.ts'
import {findMember} from '../records/membership.ts'
import type {World} from '../World.ts'
import {isLive, lockInitiationFee, readInitiationFee, readSubscription} from './memberships.ts'
import {readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'
import type {Plan, Subscription} from './paymentRecords.ts'
import {notifyOfPlan} from './planNotices.ts'
import type {PlanNotice} from './planNotices.ts'

const root = 'stripe/subscriptions'
const assignmentPath = (groupId: string, userId: string) =>
  `${root}/membershipPlanAssignments/${groupId}/${userId}`

/**
 * Applies plans that an admin assigned. Subscribers switch with the next period and pay nothing today; a
 * canceled subscription stays canceled. Other users are offered the plan as their only choice.
 */
export function applyPlanAssignments(world: World, groupId: string, userIds: readonly string[]) {
  const {database} = world
  const {active, membershipPlans: plans = {}} = readPaymentSettings(database, groupId)
  const changes: Record<string, unknown> = {}
  const notices = new Map<string, PlanNotice>()
  const addNotice = (
    userId: string,
    plan: Plan,
    reason: PlanNotice['reason'],
    subscription?: Subscription,
  ) => {
    const startsAt = subscription?.currentPeriodEndTimestamp
    const fee = subscription && readInitiationFee(database, groupId, {plan, subscription})
    const zone = (startsAt && zoneOfReader(database, userId)) || zoneOfGroup(database, groupId)
    const key = [plan.id, reason, startsAt, fee, zone].join()
    const notice = notices.get(key) ?? {fee, plan, reason, startsAt, userIds: [], zone}
    notice.userIds.push(userId)
    notices.set(key, notice)
  }
  for (const userId of userIds) {
    const plan = plans[readAssignedPlanId(database, groupId, userId) ?? '']
    const subscription = readSubscription(database, groupId, userId)
    // The plan was deleted while an admin assigned it. Without this, the user would be offered nothing else.
    if (plan && !plan.active) changes[assignmentPath(groupId, userId)] = null
    if (!plan?.active) continue
    if (!isLive(subscription)) {
      // Nobody can choose a plan before the launch.
      if (active) {
        addNotice(userId, plan, findMember(database, groupId, userId) ? 'offered' : 'invited')
      }
      continue
    }
    const isCurrentPlan = subscription.priceId === plan.id
    const paths = [`byGroup/${groupId}/${userId}`, `byUser/${userId}/${subscription.id}`]
    // Users who requested the plan have seen its initiation fee. Those who are moved by an admin never agreed
    // to one, so they pay none.
    const updated = isCurrentPlan
      ? subscription
      : {...subscription, ...lockInitiationFee(subscription, plan.id, 0)}
    for (const path of paths)
      changes[`${root}/${path}/initiationFees`] = updated.initiationFees ?? null
    if (subscription.cancelAtPeriodEnd) continue
    if (isCurrentPlan) changes[assignmentPath(groupId, userId)] = null
    const nextPlanId = isCurrentPlan ? undefined : plan.id
    if (subscription.nextPeriodPriceId === nextPlanId) continue
    for (const path of paths) changes[`${root}/${path}/nextPeriodPriceId`] = nextPlanId ?? null
    // Exempt users pay nothing, and are notified of the price when the exemption ends.
    if (!subscription.paused) addNotice(userId, plan, nextPlanId ? 'moved' : 'kept', updated)
  }
  if (Object.keys(changes).length > 0) database.write(changes)
  for (const notice of notices.values()) notifyOfPlan(world, groupId, notice)
}
