import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {findMember} from '../records/membership.ts'
import {exemptPath, readExemptRoles} from './exemptions.ts'
import {
  isLive,
  membershipStatusPath,
  ownRolesPath,
  readSubscription,
  refusedAtPath,
} from './memberships.ts'
import {readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from './paymentRecords.ts'

/** How long a membership continues after a declined renewal. */
const gracePeriod = 14 * DAY

/** Everything that determines the phase of a user's membership. */
export type MembershipFacts = {
  /** through a role that isn't part of their plan */
  isExempt: boolean
  isMember: boolean
  /** The group requires a paid membership. */
  isRequired: boolean
  membershipStatus: MembershipStatus | null
  /** the plan of the next period */
  plan?: Plan
  refusedAt: number
  subscription: Subscription | null
  wasExempt: boolean
}

export type MembershipPhase =
  | 'canceled'
  | 'due'
  | 'exemptionEnded'
  | 'exemptionStarted'
  | 'newMember'
  | 'planDeleted'
  | 'trialEnded'
  | 'unchanged'
  | 'unpaid'

/**
 * Finds what has to change in a membership. Earlier checks take precedence. Without `now`, nothing depends on
 * the time: no renewals, and no ends of trials or memberships.
 */
export function findMembershipPhase(facts: MembershipFacts, now = -Infinity): MembershipPhase {
  const {isExempt, isMember, isRequired, membershipStatus, plan, refusedAt, subscription} = facts
  if (isExempt !== facts.wasExempt) return isExempt ? 'exemptionStarted' : 'exemptionEnded'
  if (isExempt) return 'unchanged'
  if (!isLive(subscription)) {
    if (!membershipStatus) return isMember && isRequired ? 'newMember' : 'unchanged'
    const {currentPeriodEndTimestamp: end = 0, status} = membershipStatus
    return status === 'trialing' && end <= now ? 'trialEnded' : 'unchanged'
  }
  const isOverdue = subscription.status === 'past_due'
  const end = isOverdue ? refusedAt + gracePeriod : subscription.currentPeriodEndTimestamp
  if (!(end <= now)) return 'unchanged'
  if (subscription.cancelAtPeriodEnd || !isMember) return 'canceled'
  if (isOverdue) return 'unpaid'
  // A plan without a recurring price continues after it was deleted.
  const hasNoRecurringPrice = subscription.status === 'active' && !plan?.price?.amountInCents
  return plan && (plan.active || hasNoRecurringPrice) ? 'due' : 'planDeleted'
}

/** Whether time alone can change the phase of a subscription. The scheduled run reads only these. */
export const mayBeDue = (subscription: Subscription, now: number) =>
  isLive(subscription) &&
  !subscription.paused &&
  (subscription.status === 'past_due' || subscription.currentPeriodEndTimestamp <= now)
export const isTrial = ({status}: MembershipStatus) => status === 'trialing'

/** The settings that apply to all members of a group. */
export function readTerms(database: Database, groupId: string) {
  const {active, membershipPlans = {}, membershipType} = readPaymentSettings(database, groupId)
  return {
    groupId,
    isActive: active === true,
    isRequired: active === true && membershipType === 'required',
    plans: membershipPlans,
    roles: readExemptRoles(database, groupId),
  }
}

/** Whether a canceled plan's last period has passed during an exemption. Such a plan costs nothing more. */
const isOver = (subscription: Subscription | null) =>
  subscription?.paused === true &&
  subscription.cancelAtPeriodEnd === true &&
  subscription.currentPeriodEndTimestamp <= Date.now()

/** Whether a role of the user's plan no longer depends on the plan. */
const hasOwnRole = (database: Database, groupId: string, userId: string, roleId: string) =>
  database.read(`${ownRolesPath(groupId, userId)}/${roleId}`) !== null

export function readFacts(
  database: Database,
  {groupId, isRequired, plans, roles}: ReturnType<typeof readTerms>,
  userId: string,
): MembershipFacts {
  const subscription = readSubscription(database, groupId, userId)
  const current = isLive(subscription) ? subscription : null
  const membershipStatus = database.read<MembershipStatus>(membershipStatusPath(groupId, userId))
  // Roles that the plan includes don't exempt from its price.
  const planRoles = plans[current?.priceId ?? '']?.roleIds ?? {}
  const wasExempt = membershipStatus
    ? membershipStatus.status === 'paused'
    : database.read(exemptPath(groupId, userId)) !== null
  return {
    isExempt: roles.some(
      ({id, userIds}) =>
        userIds.has(userId) &&
        (!planRoles[id] || (isOver(current) && hasOwnRole(database, groupId, userId, id))),
    ),
    isMember: findMember(database, groupId, userId) !== null,
    isRequired,
    membershipStatus,
    plan: plans[current?.nextPeriodPriceId || (current?.priceId ?? '')],
    refusedAt: Math.max(
      current?.currentPeriodStartTimestamp ?? 0,
      (current && database.read<number>(refusedAtPath(current.id))) ?? 0,
    ),
    subscription,
    wasExempt: current ? current.paused === true : wasExempt,
  }
}
