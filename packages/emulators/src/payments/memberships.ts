import type {Database} from '../database/Database.ts'
import {joinGroup} from '../records/groupMembers.ts'
import {findMember, isAdminRole, readRoles} from '../records/membership.ts'
import {readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from './paymentRecords.ts'

export const subscriptionsPath = 'stripe/subscriptions'

export const readPlan = (database: Database, groupId: string, planId: string): Plan | undefined =>
  readPaymentSettings(database, groupId).membershipPlans?.[planId]

/** The person's subscription in a group; one that has ended stays readable. */
export const readSubscription = (database: Database, groupId: string, userId: string) =>
  database.read<Subscription>(`${subscriptionsPath}/byGroup/${groupId}/${userId}`)

/** Where somebody stands with a group's money; nothing stands there of whoever owes it none. */
export const standingPath = (groupId: string, userId: string) =>
  `${subscriptionsPath}/membershipStatus/${groupId}/${userId}`

/** Since when its periods are counted, once it was renewed. */
export const firstDayPath = (subscriptionId: string) => `memberships/firstDays/${subscriptionId}`

export const isLive = (subscription: Subscription | null): subscription is Subscription =>
  subscription !== null && !['canceled', 'incomplete', 'unpaid'].includes(subscription.status)

/** What a subscription that runs makes of its holder: also before the first payment they have chosen. */
export const statusOf = ({
  cancelAtPeriodEnd,
  paused,
  status,
}: Subscription): MembershipStatus['status'] => {
  if (paused) return 'paused'
  if (status === 'past_due') return status
  return cancelAtPeriodEnd ? 'canceled_user' : 'active'
}

/** The roles that a plan brings. Who leads the group is no matter of money, whatever the plan says. */
export const readPlanRoleIds = (database: Database, groupId: string, plan: Plan | undefined) =>
  readRoles(database, groupId).flatMap(role =>
    plan?.roleIds?.[role.id] && !isAdminRole(role) ? role.id : [],
  )

const rolePath = (groupId: string, roleId: string, userId: string) =>
  `communityRoleMembers/${groupId}/${roleId}/${userId}`

/** The roles of a plan that its holder had before it. */
export const ownRolesPath = (groupId: string, userId: string) =>
  `memberships/ownRoles/${groupId}/${userId}`

/** A plan brings a role, or takes it along: but not from those to whom an admin had given it. */
export const changePlanRole = (
  database: Database,
  groupId: string,
  userId: string,
  {isBrought, roleId}: {isBrought: boolean; roleId: string},
) => {
  const path = rolePath(groupId, roleId, userId)
  const ownPath = `${ownRolesPath(groupId, userId)}/${roleId}`
  if (isBrought) return {[ownPath]: database.read(path), [path]: true}
  return database.read(ownPath) ? {[ownPath]: null} : {[path]: null}
}

/** The roles that the plans bring: those of the old one go, those of the new one come. */
export const changeRoles = (
  database: Database,
  groupId: string,
  userId: string,
  {from, to}: {from?: string; to?: string},
): Record<string, unknown> => {
  const rolesOf = (planId: string | undefined) =>
    readPlanRoleIds(database, groupId, planId ? readPlan(database, groupId, planId) : undefined)
  const [former, present] = [new Set(rolesOf(from)), new Set(rolesOf(to))]
  const changed = [...former.symmetricDifference(present)].map(roleId =>
    changePlanRole(database, groupId, userId, {isBrought: present.has(roleId), roleId}),
  )
  const kept = [...former.intersection(present)].map(roleId => ({
    [rolePath(groupId, roleId, userId)]: true,
  }))
  return Object.assign({}, ...changed, ...kept)
}

/** A subscription stands in the lists of the person and of the group, and in the status beside them. */
export const writeSubscription = (
  groupId: string,
  userId: string,
  subscription: Subscription,
  status: MembershipStatus['status'],
) => ({
  [`${subscriptionsPath}/byGroup/${groupId}/${userId}`]: subscription,
  [`${subscriptionsPath}/byUser/${userId}/${subscription.id}`]: subscription,
  [standingPath(groupId, userId)]: {
    currentPeriodEndTimestamp: subscription.currentPeriodEndTimestamp,
    currentPeriodStartTimestamp: subscription.currentPeriodStartTimestamp,
    priceId: subscription.priceId,
    status,
    timestampLastUpdate: Date.now(),
  },
})

/** Lets somebody in, with what a membership brings that was paid before they left. */
export function enterGroup(
  database: Database,
  groupId: string,
  userId: string,
  {changes, isWelcomed}: {changes?: Record<string, unknown>; isWelcomed?: boolean} = {},
) {
  const held = readSubscription(database, groupId, userId)
  const isBack = isLive(held) && !findMember(database, groupId, userId)
  const plans = {to: isBack ? held.priceId : undefined}
  const brought = changeRoles(database, groupId, userId, plans)
  return joinGroup(database, groupId, userId, {
    changes: {...brought, ...changes},
    isWelcomed,
  })
}

export const planRequestPath = (groupId: string, userId: string) =>
  `${subscriptionsPath}/membershipPlanRequests/${groupId}/${userId}`

/** The request is answered; while it is marked as open, the group's page sells the person nothing. */
export const closePlanRequest = (groupId: string, userId: string) => ({
  [planRequestPath(groupId, userId)]: null,
  [`userSettings/${userId}/prospectiveCommunities/${groupId}`]: null,
})

/** A member begins or goes on with a plan, in one step with everything that comes with it. */
export function holdPlan(
  database: Database,
  groupId: string,
  userId: string,
  subscription: Subscription,
  others: Record<string, unknown> = {},
) {
  const former = readSubscription(database, groupId, userId)
  const held = writeSubscription(groupId, userId, subscription, statusOf(subscription))
  if (former?.id === subscription.id && !findMember(database, groupId, userId)) {
    // Whoever has left since pays for their time, and comes back by the door alone.
    database.write({...held, ...others})
    return
  }
  const plans = {from: isLive(former) ? former.priceId : undefined, to: subscription.priceId}
  const changes = {
    ...held,
    ...changeRoles(database, groupId, userId, plans),
    ...(former &&
      former.id !== subscription.id && {
        [`${subscriptionsPath}/byUser/${userId}/${former.id}`]: null,
      }),
    // An admin's word is kept: from now on the member may choose among all plans again.
    ...(readAssignedPlanId(database, groupId, userId) === subscription.priceId && {
      [`${subscriptionsPath}/membershipPlanAssignments/${groupId}/${userId}`]: null,
    }),
    ...others,
  }
  joinGroup(database, groupId, userId, {changes})
}

const agreedFeePath = (subscriptionId: string, planId: string) =>
  `memberships/agreedFees/${subscriptionId}/${planId}`

/** Who begins with a free trial pays the initiation fee that they have seen, whatever it is by then. */
export const agreeOnFee = (subscriptionId: string, {firstIntervalAdjustment, id}: Plan) => ({
  [agreedFeePath(subscriptionId, id)]: firstIntervalAdjustment?.amountInCents ?? 0,
})

export const readAgreedFee = (
  database: Database,
  subscriptionId: string,
  {firstIntervalAdjustment, id}: Plan,
) =>
  database.read<number>(agreedFeePath(subscriptionId, id)) ??
  firstIntervalAdjustment?.amountInCents ??
  0
