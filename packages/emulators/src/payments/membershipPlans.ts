import type {Database} from '../database/Database.ts'
import {notifyOfRequest} from '../notifications/notifyOfMembers.ts'
import {findMember} from '../records/membership.ts'
import type {World} from '../World.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {isOpen, purposeOf} from './charges.ts'
import {buildPlanRoleChange, isLive, planRequestPath, readPlanRoleIds} from './memberships.ts'
import {readPaymentSettings} from './paymentRecords.ts'
import type {Plan, Subscription} from './paymentRecords.ts'
import {declinePlanRequest, readPlanRequests} from './planRequests.ts'
import {findIntents} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'

type Plans = Readonly<Record<string, Plan>>

const root = 'stripe/subscriptions'

const isOffered = ({active, userVisible}: Plan) => active === true && userVisible === true

/** Marks exactly one visible plan as primary: the given one, else the current one, else the first. */
function markPrimary(plans: Plans, chosenId?: string): Plans {
  const offered = Object.values(plans).filter(isOffered)
  const primary =
    offered.find(({id}) => id === chosenId) ?? offered.find(plan => plan.primary) ?? offered[0]
  return Object.fromEntries(
    Object.entries(plans).map(([id, plan]) => [id, {...plan, primary: plan === primary}]),
  )
}

const readSubscriptions = (database: Database, groupId: string) =>
  Object.entries(
    database.read<Record<string, Subscription>>(`${root}/byGroup/${groupId}`) ?? {},
  ).filter(
    ([userId, subscription]) => isLive(subscription) && findMember(database, groupId, userId),
  )

/** Returns the changes that give a plan's subscribers its new roles, and remove the former ones. */
function buildSubscriberRoleChanges(
  database: Database,
  groupId: string,
  former: Plan | undefined,
  plan: Plan,
) {
  const formerRoleIds = new Set(readPlanRoleIds(database, groupId, former))
  const newRoleIds = new Set(readPlanRoleIds(database, groupId, plan))
  const subscribers = readSubscriptions(database, groupId).filter(
    ([, one]) => one.priceId === plan.id,
  )
  const changes = [...formerRoleIds.symmetricDifference(newRoleIds)].flatMap(roleId =>
    subscribers.map(([userId]) =>
      buildPlanRoleChange(database, groupId, userId, {isGranted: newRoleIds.has(roleId), roleId}),
    ),
  )
  return Object.assign({}, ...changes) as Record<string, unknown>
}

/**
 * Saves a plan in the group's settings, and updates the roles of its subscribers in the same write. The first
 * plan creates a draft, which doesn't charge anybody yet.
 */
export function savePlan(database: Database, groupId: string, plan: Plan) {
  const {membershipPlans, status} = readPaymentSettings(database, groupId)
  const path = `${root}/groupSettings/${groupId}`
  const chosenId = plan.primary ? plan.id : undefined
  database.write({
    [`${path}/membershipPlans`]: markPrimary({...membershipPlans, [plan.id]: plan}, chosenId),
    ...(!status && {[`${path}/active`]: false, [`${path}/status`]: 'draft'}),
    ...buildSubscriberRoleChanges(database, groupId, membershipPlans?.[plan.id], plan),
  })
}

/** Users whom an admin assigned the plan. Some may have left the group. */
const readAssignedUserIds = (database: Database, groupId: string, planId: string) => {
  const path = `${root}/membershipPlanAssignments/${groupId}`
  const planIds = database.read<Record<string, string>>(path) ?? {}
  return Object.keys(planIds).filter(userId => planIds[userId] === planId)
}

/** Whether the plan will be renewed for any member, or is assigned to one. */
export function isPlanInUse(database: Database, groupId: string, planId: string) {
  return (
    readAssignedUserIds(database, groupId, planId).some(userId =>
      findMember(database, groupId, userId),
    ) ||
    readSubscriptions(database, groupId).some(
      ([, {cancelAtPeriodEnd, nextPeriodPriceId, priceId}]) =>
        !cancelAtPeriodEnd && (nextPeriodPriceId || priceId) === planId,
    )
  )
}

/**
 * Whether a user has agreed to the plan's price. Includes users who canceled or left, because they can
 * restore the plan, and payments that are waiting for the bank.
 */
export function hasAgreedPrice(database: Database, groupId: string, planId: string) {
  const subscriptions =
    database.read<Record<string, Subscription>>(`${root}/byGroup/${groupId}`) ?? {}
  const isOpenPayment = (intent: Intent) =>
    isOpen(intent) && purposeOf<MembershipPurpose>(intent, 'groupMembership')?.planId === planId
  return (
    readAssignedUserIds(database, groupId, planId).length > 0 ||
    Object.values(subscriptions).some(
      one => isLive(one) && [one.nextPeriodPriceId, one.priceId].includes(planId),
    ) ||
    findIntents(database, isOpenPayment).length > 0
  )
}

/** Whether it is the only visible plan of a group that requires one. */
export function isLastOfferedPlan(database: Database, groupId: string, plan: Plan) {
  const {active, membershipPlans = {}, membershipType} = readPaymentSettings(database, groupId)
  if (!active || membershipType !== 'required' || !isOffered(plan)) return false
  return !Object.values(membershipPlans).some(one => one.id !== plan.id && isOffered(one))
}

/** Takes a plan off sale. Its record stays, because members may have paid until the end of their period. */
export function retirePlan(world: World, groupId: string, plan: Plan) {
  const {database} = world
  savePlan(database, groupId, {...plan, active: false, primary: false})
  // A former member who rejoins would otherwise be offered only this plan.
  const clearedAssignments = readAssignedUserIds(database, groupId, plan.id).map(userId => ({
    [`${root}/membershipPlanAssignments/${groupId}/${userId}`]: null,
  }))
  database.write(Object.assign({}, ...clearedAssignments))
  for (const [userId, planId] of Object.entries(readPlanRequests(database, groupId))) {
    if (planId !== plan.id) continue
    if (findMember(database, groupId, userId)) {
      declinePlanRequest(world, groupId, userId)
      continue
    }
    database.write({[planRequestPath(groupId, userId)]: null})
    // Non-members keep their join request, which an admin can still answer unless a group rep has rejected it.
    if (database.read(`communityProspects/${groupId}/${userId}`) !== null) {
      notifyOfRequest(world, groupId, userId, {isInboxOnly: true})
    }
  }
}
