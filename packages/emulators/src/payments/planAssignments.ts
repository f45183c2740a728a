import {notifyPeople} from '../records/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import type {World} from '../World.ts'
import {isLive, readSubscription} from './memberships.ts'
import {readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'

const root = 'stripe/subscriptions'

/**
 * Whom an admin puts on another plan pays it from the next period on: nothing is charged today, and a
 * cancelled membership stays cancelled. Those who pay nothing yet are offered the plan alone.
 */
export function followAssignments(world: World, groupId: string, userIds: readonly string[]) {
  const {database} = world
  const plans = readPaymentSettings(database, groupId).membershipPlans ?? {}
  const changes: Record<string, unknown> = {}
  const movedIds = new Map<string, string[]>()
  for (const userId of userIds) {
    const planId = readAssignedPlanId(database, groupId, userId) ?? ''
    const subscription = readSubscription(database, groupId, userId)
    if (!plans[planId]?.active || !isLive(subscription) || subscription.cancelAtPeriodEnd) continue
    const isHeld = subscription.priceId === planId
    if (isHeld) changes[`${root}/membershipPlanAssignments/${groupId}/${userId}`] = null
    const nextPlanId = isHeld ? undefined : planId
    if (subscription.nextPeriodPriceId === nextPlanId) continue
    for (const path of [`byGroup/${groupId}/${userId}`, `byUser/${userId}/${subscription.id}`]) {
      changes[`${root}/${path}/nextPeriodPriceId`] = nextPlanId ?? null
    }
    if (nextPlanId) movedIds.set(planId, [...(movedIds.get(planId) ?? []), userId])
  }
  if (Object.keys(changes).length > 0) database.write(changes)

  for (const [planId, movedUserIds] of movedIds) {
    notifyPeople(world, {
      body: `From your next payment on you are on the plan “${plans[planId]?.name ?? ''}”.`,
      channelId: 'miscellaneousImportant',
      communityId: groupId,
      deepLink: `/account/groupSettings/${groupId}/membership`,
      inboxId: `membership_${groupId}`,
      notificationType: 'Membership_TierChanged',
      title: readGroup(database, groupId)?.communityName ?? '',
      userIds: movedUserIds,
    })
  }
}
