import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {findInitiationFee} from '../../../components/src/model/payments/initiationFee.ts'
import {isAdminRole} from '../../../components/src/model/roles/roleChoice.ts'
import type {Database} from '../database/Database.ts'
import {joinGroup} from '../records/groupMembers.ts'
import {findMember, readRoles} from '../records/membership.ts'
import {productOfGroup, readAssignedPlanId, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from './paymentRecords.ts'

export const subscriptionsPath = 'stripe/subscriptions'

export const readPlan = (database: Database, groupId: string, planId: string): Plan | undefined =>
  readPaymentSettings(database, groupId).membershipPlans?.[planId]

/** The user's subscription in a group. It stays readable after it has ended. */
export const readSubscription = (database: Database, groupId: string, userId: string) =>
  database.read<Subscription>(`${subscriptionsPath}/byGroup/${groupId}/${userId}`)

/** The user's membership status in a group. Users who have no plan and owe nothing have none. */
export const membershipStatusPath = (groupId: string, userId: string) =>
  `${subscriptionsPath}/membershipStatus/${groupId}/${userId}`

/**
 * The day from which a subscription's periods are counted. Stored at the first renewal; before that, it is
 * the start of the current period.
 */
export const firstDayPath = (subscriptionId: string) => `memberships/firstDays/${subscriptionId}`

/** When the unpaid renewal was first declined. */
export const refusedAtPath = (subscriptionId: string) => `memberships/refusedAt/${subscriptionId}`

export const isLive = (subscription: Subscription | null): subscription is Subscription =>
  subscription !== null && !['canceled', 'incomplete', 'unpaid'].includes(subscription.status)

/**
 * Whether the user has a plan that they can only change, not buy again. Default and free subscriptions don't
 * count.
 */
export const isChosen = (subscription: Subscription | null): subscription is Subscription =>
  isLive(subscription) && subscription.source !== 'default' && subscription.priceId !== 'free'

/** The membership status of a current subscription. A trial with a chosen plan counts as active. */
export const toMembershipStatus = ({
  cancelAtPeriodEnd,
  paused,
  status,
}: Subscription): MembershipStatus['status'] => {
  if (paused) return 'paused'
  if (status === 'past_due') return status
  return cancelAtPeriodEnd ? 'canceled_user' : 'active'
}

/** The roles that a plan grants. Plans never grant admin roles. */
export const readPlanRoleIds = (database: Database, groupId: string, plan: Plan | undefined) =>
  readRoles(database, groupId).flatMap(role =>
    plan?.roleIds?.[role.id] && !isAdminRole(role) ? role.id : [],
  )

const rolePath = (groupId: string, roleId: string, userId: string) =>
  `communityRoleMembers/${groupId}/${roleId}/${userId}`

/**
 * The roles of a plan that no longer depend on it: the user had them before, has accepted an invitation to
 * them, or a leader has removed them since.
 */
export const ownRolesPath = (groupId: string, userId: string) =>
  `memberships/ownRoles/${groupId}/${userId}`

/** Returns the change that grants the role of an invitation. The user keeps it when their plan ends. */
export const buildInvitedRoleChange = (groupId: string, userId: string, roleId?: string) =>
  roleId
    ? {
        [`${ownRolesPath(groupId, userId)}/${roleId}`]: true,
        [rolePath(groupId, roleId, userId)]: true,
      }
    : {}

/**
 * Returns the change that grants or removes a plan's role. Never removes a role that doesn't depend on the
 * plan.
 */
export const buildPlanRoleChange = (
  database: Database,
  groupId: string,
  userId: string,
  {isGranted, roleId}: {isGranted: boolean; roleId: string},
) => {
  const path = rolePath(groupId, roleId, userId)
  const ownPath = `${ownRolesPath(groupId, userId)}/${roleId}`
  if (isGranted) return {[ownPath]: database.read(path), [path]: true}
  return database.read(ownPath) ? {[ownPath]: null} : {[path]: null}
}

/**
 * Returns the changes that replace the roles of the old plan with those of the new one. Roles of both plans
 * stay unchanged, because a leader may have removed one.
 */
export const buildPlanRoleChanges = (
  database: Database,
  groupId: string,
  userId: string,
  {from, to}: {from?: string; to?: string},
): Record<string, unknown> => {
  const rolesOf = (planId: string | undefined) =>
    readPlanRoleIds(database, groupId, planId ? readPlan(database, groupId, planId) : undefined)
  const [former, newRoles] = [new Set(rolesOf(from)), new Set(rolesOf(to))]
  const changed = [...former.symmetricDifference(newRoles)].map(roleId =>
    buildPlanRoleChange(database, groupId, userId, {isGranted: newRoles.has(roleId), roleId}),
  )
  return Object.assign({}, ...changed)
}

/**
 * After a leader removes a plan's role from a subscriber, the role no longer depends on the plan: if a leader
 * grants it again, it outlasts the plan.
 */
export function markRoleRemovedByLeader(database: Database, groupId: string, roleId: string) {
  const subscriptions =
    database.read<Record<string, Subscription>>(`${subscriptionsPath}/byGroup/${groupId}`) ?? {}
  const affected = Object.entries(subscriptions).filter(
    ([userId, current]) =>
      isLive(current) &&
      readPlan(database, groupId, current.priceId)?.roleIds?.[roleId] &&
      findMember(database, groupId, userId) &&
      database.read(rolePath(groupId, roleId, userId)) === null,
  )
  const paths = affected.map(([userId]) => `${ownRolesPath(groupId, userId)}/${roleId}`)
  if (paths.length > 0) database.write(Object.fromEntries(paths.map(path => [path, true])))
}

type Period = Pick<Subscription, 'source'> & {
  communityId: string
  periodEnd: number
  periodStart: number
  planId: string
  subscriptionId: string
}

/** The subscription that results from a payment. */
export const toSubscription = (purpose: Period, status: Subscription['status']): Subscription => ({
  currentPeriodEndTimestamp: purpose.periodEnd,
  currentPeriodStartTimestamp: purpose.periodStart,
  id: purpose.subscriptionId,
  priceId: purpose.planId,
  productId: productOfGroup(purpose.communityId),
  source: purpose.source,
  status,
})

/** A subscription is stored by user and by group, with the membership status next to it. */
export const buildSubscriptionChanges = (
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

/** Adds a user to a group. Users who rejoin during a paid period get the roles of their plan back. */
export function joinGroupWithPlan(
  database: Database,
  groupId: string,
  userId: string,
  {changes, skipsOnboarding}: {changes?: Record<string, unknown>; skipsOnboarding?: boolean} = {},
) {
  const current = readSubscription(database, groupId, userId)
  const returnsWithPlan = isLive(current) && !findMember(database, groupId, userId)
  const plans = {to: returnsWithPlan ? current.priceId : undefined}
  const planRoles = buildPlanRoleChanges(database, groupId, userId, plans)
  return joinGroup(database, groupId, userId, {
    changes: {...planRoles, ...changes},
    skipsOnboarding,
  })
}

export const planRequestPath = (groupId: string, userId: string) =>
  `${subscriptionsPath}/membershipPlanRequests/${groupId}/${userId}`

/**
 * Returns the changes that close a plan request. While one is open, the group's page doesn't sell plans to
 * the user.
 */
export const buildPlanRequestRemoval = (groupId: string, userId: string) => ({
  [planRequestPath(groupId, userId)]: null,
  [`userSettings/${userId}/prospectiveCommunities/${groupId}`]: null,
})

/**
 * Returns the change that removes notices about choosing a plan or upcoming charges from the user's Activity.
 */
export const buildPlanNoticeRemoval = (database: Database, groupId: string, userId: string) => {
  const path = `inbox/notifications/${userId}/membership_${groupId}`
  const link = database.read<string>(`${path}/deepLink`)
  // Notices about debts and refunds aren't removed. They link to the user's payments.
  return link && link !== ZorviLinks.MyAccount_Payments() ? {[path]: null} : {}
}

/** Starts, renews or changes a subscription, together with its roles and the user's group membership. */
export function activateSubscription(
  database: Database,
  groupId: string,
  userId: string,
  subscription: Subscription,
  others: Record<string, unknown> = {},
) {
  const former = readSubscription(database, groupId, userId)
  const subscriptionChanges = buildSubscriptionChanges(
    groupId,
    userId,
    subscription,
    toMembershipStatus(subscription),
  )
  const isMember = findMember(database, groupId, userId) !== null
  if (former?.id === subscription.id && !isMember) {
    // Users who have left the group don't rejoin through a renewal or late payment.
    database.write({...subscriptionChanges, ...others})
    return
  }
  // Users who left have lost all roles already.
  const formerId = isMember && isLive(former) ? former.priceId : undefined
  const changes = {
    ...subscriptionChanges,
    ...buildPlanRoleChanges(database, groupId, userId, {from: formerId, to: subscription.priceId}),
    ...(former &&
      former.id !== subscription.id && {
        [`${subscriptionsPath}/byUser/${userId}/${former.id}`]: null,
      }),
    // The assigned plan has started, so the member can choose among all plans again.
    ...(readAssignedPlanId(database, groupId, userId) === subscription.priceId && {
      [`${subscriptionsPath}/membershipPlanAssignments/${groupId}/${userId}`]: null,
    }),
    ...others,
  }
  joinGroup(database, groupId, userId, {changes})
}

/** The initiation fee due with the next payment of a plan. */
export const readInitiationFee = (
  database: Database,
  groupId: string,
  {plan, subscription}: {plan: Plan; subscription: Subscription},
) => {
  const current = readPlan(database, groupId, subscription.priceId) ?? null
  return findInitiationFee(plan, {plan: current, subscription})
}

/** Adds the initiation fee that the user agreed to, unless the subscription already has one for the plan. */
export const lockInitiationFee = ({initiationFees}: Subscription, planId: string, fee: number) => ({
  initiationFees: {[planId]: fee, ...initiationFees},
})
