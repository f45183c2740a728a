import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {findInitiationFee} from '../../../components/src/model/payments/initiationFee.ts'
import type {Database} from '../database/Database.ts'
import {joinGroup} from '../records/groupMembers.ts'
import {findMember, isAdminRole, readRoles} from '../records/membership.ts'
import {productOfGroup, readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from './paymentRecords.ts'

export const subscriptionsPath = 'stripe/subscriptions'

export const readPlan = (database: Database, groupId: string, planId: string): Plan | undefined =>
  readPaymentSettings(database, groupId).membershipPlans?.[planId]

/** The person's subscription in a group; one that has ended stays readable. */
export const readSubscription = (database: Database, groupId: string, userId: string) =>
  database.read<Subscription>(`${subscriptionsPath}/byGroup/${groupId}/${userId}`)

/** Where somebody stands with a group's money; nothing stands there of whoever owes it none. */
export const membershipStatusPath = (groupId: string, userId: string) =>
  `${subscriptionsPath}/membershipStatus/${groupId}/${userId}`

/** The day from which its periods are counted, once it was renewed: until then its present one began on it. */
export const firstDayPath = (subscriptionId: string) => `memberships/firstDays/${subscriptionId}`

/** Since when a renewal is owed, of the last one that was refused. */
export const refusedAtPath = (subscriptionId: string) => `memberships/refusedAt/${subscriptionId}`

export const isLive = (subscription: Subscription | null): subscription is Subscription =>
  subscription !== null && !['canceled', 'incomplete', 'unpaid'].includes(subscription.status)

/** A plan that its holder chose, or was given for good: another one takes its place by a change alone. */
export const isChosen = (subscription: Subscription | null): subscription is Subscription =>
  isLive(subscription) && subscription.source !== 'default' && subscription.priceId !== 'free'

/** What a subscription that runs makes of its holder: also before the first payment they have chosen. */
export const toMembershipStatus = ({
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

/** The roles of a plan that are its holder's own: had before it, or settled by a leader since. */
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

/**
 * The roles that the plans bring: those of the old one go, those of the new one come. What both bring is
 * left alone, for a leader may have taken it meanwhile.
 */
export const switchPlanRoles = (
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
  return Object.assign({}, ...changed)
}

/** A role that a leader took from a plan's holder is the leader's to give again: no plan takes that along. */
export function markRoleRemovedByLeader(database: Database, groupId: string, roleId: string) {
  const subscriptions =
    database.read<Record<string, Subscription>>(`${subscriptionsPath}/byGroup/${groupId}`) ?? {}
  const taken = Object.entries(subscriptions).filter(
    ([userId, held]) =>
      isLive(held) &&
      readPlan(database, groupId, held.priceId)?.roleIds?.[roleId] &&
      findMember(database, groupId, userId) &&
      database.read(rolePath(groupId, roleId, userId)) === null,
  )
  const paths = taken.map(([userId]) => `${ownRolesPath(groupId, userId)}/${roleId}`)
  if (paths.length > 0) database.write(Object.fromEntries(paths.map(path => [path, true])))
}

type Period = Pick<Subscription, 'source'> & {
  communityId: string
  periodEnd: number
  periodStart: number
  planId: string
  subscriptionId: string
}

/** The subscription that a payment begins, renews or changes. */
export const toSubscription = (purpose: Period, status: Subscription['status']): Subscription => ({
  currentPeriodEndTimestamp: purpose.periodEnd,
  currentPeriodStartTimestamp: purpose.periodStart,
  id: purpose.subscriptionId,
  priceId: purpose.planId,
  productId: productOfGroup(purpose.communityId),
  source: purpose.source,
  status,
})

/** A subscription stands in the lists of the person and of the group, and in the status beside them. */
export const writeSubscription = (
  groupId: string,
  userId: string,
  subscription: Subscription,
  status: MembershipStatus['status'],
) => ({
  [`${subscriptionsPath}/byGroup/${groupId}/${userId}`]: subscription,
  [`${subscriptionsPath}/byUser/${userId}/${subscription.id}`]: subscription,
  [membershipStatusPath(groupId, userId)]: {
    currentPeriodEndTimestamp: subscription.currentPeriodEndTimestamp,
    currentPeriodStartTimestamp: subscription.currentPeriodStartTimestamp,
    priceId: subscription.priceId,
    status,
    timestampLastUpdate: Date.now(),
  },
})

/** Lets somebody in, with what a membership brings that was paid before they left. */
export function joinGroupWithPlan(
  database: Database,
  groupId: string,
  userId: string,
  {changes, isWelcomed}: {changes?: Record<string, unknown>; isWelcomed?: boolean} = {},
) {
  const held = readSubscription(database, groupId, userId)
  const isBack = isLive(held) && !findMember(database, groupId, userId)
  const plans = {to: isBack ? held.priceId : undefined}
  const brought = switchPlanRoles(database, groupId, userId, plans)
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

/** Who was asked to choose a plan, or told what they will pay, and then settled it otherwise, reads it no more. */
export const removePlanNews = (database: Database, groupId: string, userId: string) => {
  const path = `inbox/notifications/${userId}/membership_${groupId}`
  const link = database.read<string>(`${path}/deepLink`)
  // Those of what is owed, and of what was refunded, lead to the payments.
  return link && link !== ZorviLinks.MyAccount_Payments() ? {[path]: null} : {}
}

/** A member begins or goes on with a plan, in one step with everything that comes with it. */
export function activateSubscription(
  database: Database,
  groupId: string,
  userId: string,
  subscription: Subscription,
  others: Record<string, unknown> = {},
) {
  const former = readSubscription(database, groupId, userId)
  const held = writeSubscription(groupId, userId, subscription, toMembershipStatus(subscription))
  const isMember = findMember(database, groupId, userId) !== null
  if (former?.id === subscription.id && !isMember) {
    // Whoever has left since pays for their time, and comes back by the door alone.
    database.write({...held, ...others})
    return
  }
  // Leaving took all roles.
  const formerId = isMember && isLive(former) ? former.priceId : undefined
  const changes = {
    ...held,
    ...switchPlanRoles(database, groupId, userId, {from: formerId, to: subscription.priceId}),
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

/** What the next payment of a plan costs its holder beside the price. */
export const readInitiationFee = (
  database: Database,
  groupId: string,
  {plan, subscription}: {plan: Plan; subscription: Subscription},
) => {
  const held = readPlan(database, groupId, subscription.priceId) ?? null
  return findInitiationFee(plan, {plan: held, subscription})
}

/** What was settled first holds: a fee that somebody has read doesn't rise for them. */
export const lockInitiationFee = ({initiationFees}: Subscription, planId: string, fee: number) => ({
  initiationFees: {[planId]: fee, ...initiationFees},
})
