import type {Database} from '../database/Database.ts'
import {findMember} from '../records/membership.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {isOpen, purposeOf} from './charges.ts'
import {
  changePlanRole,
  closePlanRequest,
  isLive,
  planRequestPath,
  readPlanRoleIds,
} from './memberships.ts'
import {readPaymentSettings} from './paymentRecords.ts'
import type {Plan, Subscription} from './paymentRecords.ts'
import {findIntents} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'

type Plans = Readonly<Record<string, Plan>>

const root = 'stripe/subscriptions'

const isOffered = ({active, userVisible}: Plan) => active === true && userVisible === true

/** Exactly one plan stands out among those that members see: the given one, else the first. */
function markPrimary(plans: Plans, chosenId?: string): Plans {
  const offered = Object.values(plans).filter(isOffered)
  const primary =
    offered.find(({id}) => id === chosenId) ?? offered.find(plan => plan.primary) ?? offered[0]
  return Object.fromEntries(
    Object.entries(plans).map(([id, plan]) => [id, {...plan, primary: plan === primary}]),
  )
}

/** Plans stand in the group's settings; the first one begins a draft that asks nobody to pay. */
export function savePlan(database: Database, groupId: string, plan: Plan) {
  const {membershipPlans, status} = readPaymentSettings(database, groupId)
  const path = `${root}/groupSettings/${groupId}`
  const chosenId = plan.primary ? plan.id : undefined
  database.write({
    [`${path}/membershipPlans`]: markPrimary({...membershipPlans, [plan.id]: plan}, chosenId),
    ...(!status && {[`${path}/active`]: false, [`${path}/status`]: 'draft'}),
  })
}

const readSubscriptions = (database: Database, groupId: string) =>
  Object.entries(
    database.read<Record<string, Subscription>>(`${root}/byGroup/${groupId}`) ?? {},
  ).filter(
    ([userId, subscription]) => isLive(subscription) && findMember(database, groupId, userId),
  )

/** Whom the group's admins have put on the plan; some may have left since. */
const readAssigned = (database: Database, groupId: string, planId: string) => {
  const path = `${root}/membershipPlanAssignments/${groupId}`
  const planIds = database.read<Record<string, string>>(path) ?? {}
  return Object.keys(planIds).filter(userId => planIds[userId] === planId)
}

/** Whether any member pays this plan next time, or is to hold it by an admin's word. */
export function isPlanInUse(database: Database, groupId: string, planId: string) {
  return (
    readAssigned(database, groupId, planId).some(userId => findMember(database, groupId, userId)) ||
    readSubscriptions(database, groupId).some(
      ([, {cancelAtPeriodEnd, nextPeriodPriceId, priceId}]) =>
        !cancelAtPeriodEnd && (nextPeriodPriceId || priceId) === planId,
    )
  )
}

/**
 * Whether somebody counts on the plan's price: also whoever has canceled or left, who may think better of it,
 * and whose bank still asks them.
 */
export function isPriceSettled(database: Database, groupId: string, planId: string) {
  const subscriptions =
    database.read<Record<string, Subscription>>(`${root}/byGroup/${groupId}`) ?? {}
  const isOwed = (intent: Intent) =>
    isOpen(intent) && purposeOf<MembershipPurpose>(intent, 'groupMembership')?.planId === planId
  return (
    readAssigned(database, groupId, planId).length > 0 ||
    Object.values(subscriptions).some(
      one => isLive(one) && [one.nextPeriodPriceId, one.priceId].includes(planId),
    ) ||
    findIntents(database, isOwed).length > 0
  )
}

/** Whether members would have to pay without anything left to choose. */
export function isLastOffer(database: Database, groupId: string, plan: Plan) {
  const {active, membershipPlans = {}, membershipType} = readPaymentSettings(database, groupId)
  if (!active || membershipType !== 'required' || !isOffered(plan)) return false
  return !Object.values(membershipPlans).some(one => one.id !== plan.id && isOffered(one))
}

/** People may pay it until their period ends, so its record stays, and is sold to nobody. */
export function retirePlan(database: Database, groupId: string, plan: Plan) {
  savePlan(database, groupId, {...plan, active: false, primary: false})
  // Whoever has left would come back to an offer of this plan alone.
  const assigned = readAssigned(database, groupId, plan.id).map(userId => ({
    [`${root}/membershipPlanAssignments/${groupId}/${userId}`]: null,
  }))
  const requests =
    database.read<Record<string, string>>(`${root}/membershipPlanRequests/${groupId}`) ?? {}
  // From outside the wish to join is left, which an admin can still answer.
  const asked = Object.keys(requests)
    .filter(userId => requests[userId] === plan.id)
    .map(userId =>
      findMember(database, groupId, userId)
        ? closePlanRequest(groupId, userId)
        : {[planRequestPath(groupId, userId)]: null},
    )
  const changes = Object.assign({}, ...assigned, ...asked) as Record<string, null>
  if (Object.keys(changes).length > 0) database.write(changes)
}

/** Those who hold a plan whose roles change get the new ones and lose the others. */
export function changePlanRoles(database: Database, groupId: string, former: Plan, plan: Plan) {
  const before = new Set(readPlanRoleIds(database, groupId, former))
  const after = new Set(readPlanRoleIds(database, groupId, plan))
  const holders = readSubscriptions(database, groupId).filter(([, one]) => one.priceId === plan.id)
  const changes = [...before.symmetricDifference(after)].flatMap(roleId =>
    holders.map(([userId]) =>
      changePlanRole(database, groupId, userId, {isBrought: after.has(roleId), roleId}),
    ),
  )
  if (changes.length > 0) database.write(Object.assign({}, ...changes))
}
