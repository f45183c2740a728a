import type {Database} from '../database/Database.ts'
import {DAY} from '../durations.ts'
import {findMember} from '../records/membership.ts'
import {exemptPath, readExemptRoles} from './exemptions.ts'
import {isLive, readSubscription, refusedAtPath, membershipStatusPath} from './memberships.ts'
import {readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus, Plan, Subscription} from './paymentRecords.ts'

/** For how long a refused payment leaves the membership as it is. */
const gracePeriod = 14 * DAY

/** All that decides where somebody stands with a group's membership. */
export type MembershipFacts = {
  /** by a role that their plan doesn't bring */
  isExempt: boolean
  isMember: boolean
  /** The group asks each of its members to pay. */
  isRequired: boolean
  /** the one that is paid from the next period on */
  plan?: Plan
  refusedAt: number
  standing: MembershipStatus | null
  subscription: Subscription | null
  wasExempt: boolean
}

export type MembershipPhase =
  | 'canceled'
  | 'due'
  | 'exempt'
  | 'exemptNoMore'
  | 'newcomer'
  | 'planGone'
  | 'settled'
  | 'trialOver'
  | 'unpaid'

/**
 * What has to happen now: the first line that applies. Without a time, only what follows from the records:
 * the clock alone bills people and ends memberships.
 */
export function findMembershipPhase(facts: MembershipFacts, now = -Infinity): MembershipPhase {
  const {isExempt, isMember, isRequired, plan, refusedAt, standing, subscription} = facts
  if (isExempt !== facts.wasExempt) return isExempt ? 'exempt' : 'exemptNoMore'
  if (isExempt) return 'settled'
  if (!isLive(subscription)) {
    if (!standing) return isMember && isRequired ? 'newcomer' : 'settled'
    const {currentPeriodEndTimestamp: end = 0, status} = standing
    return status === 'trialing' && end <= now ? 'trialOver' : 'settled'
  }
  const isOverdue = subscription.status === 'past_due'
  const end = isOverdue ? refusedAt + gracePeriod : subscription.currentPeriodEndTimestamp
  if (!(end <= now)) return 'settled'
  if (subscription.cancelAtPeriodEnd || !isMember) return 'canceled'
  if (isOverdue) return 'unpaid'
  // What was paid once and for all outlives the plan.
  const isPaidForGood = subscription.status === 'active' && !plan?.price?.amountInCents
  return plan && (plan.active || isPaidForGood) ? 'due' : 'planGone'
}

/**
 * Whom the clock alone can bring into another phase, by a subscription or without one: nobody else's facts are
 * read as time goes by.
 */
export const mayBeDue = (subscription: Subscription, now: number) =>
  isLive(subscription) &&
  !subscription.paused &&
  (subscription.status === 'past_due' || subscription.currentPeriodEndTimestamp <= now)
export const isTrial = ({status}: MembershipStatus) => status === 'trialing'

/** What holds for all members of a group. */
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

export function readFacts(
  database: Database,
  {groupId, isRequired, plans, roles}: ReturnType<typeof readTerms>,
  userId: string,
): MembershipFacts {
  const subscription = readSubscription(database, groupId, userId)
  const held = isLive(subscription) ? subscription : null
  const standing = database.read<MembershipStatus>(membershipStatusPath(groupId, userId))
  const brought = plans[held?.priceId ?? '']?.roleIds ?? {}
  const wasExempt = standing
    ? standing.status === 'paused'
    : database.read(exemptPath(groupId, userId)) !== null
  return {
    // A role that the plan itself brings spares nobody the plan's price.
    isExempt: roles.some(({id, userIds}) => userIds.has(userId) && !brought[id]),
    isMember: findMember(database, groupId, userId) !== null,
    isRequired,
    plan: plans[held?.nextPeriodPriceId || (held?.priceId ?? '')],
    refusedAt: Math.max(
      held?.currentPeriodStartTimestamp ?? 0,
      (held && database.read<number>(refusedAtPath(held.id))) ?? 0,
    ),
    standing,
    subscription,
    wasExempt: held ? held.paused === true : wasExempt,
  }
}
