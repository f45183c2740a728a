import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {FilterMemberByName} from '@/model/members/FilterMemberByName'
import {SortByFullName} from '@/model/members/memberOrder'
import type {
  MembershipPlanRecord,
  MembershipStatusRecord,
  SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {StripeSubscriptionHelper} from '@/model/payments/membershipRules'
import {dayText} from '@/model/time/dates'
import {t} from '@/translations/translate'

type Members = Readonly<Record<string, CommunityMemberRecord>>
type Subscriptions = Readonly<Record<string, SubscriptionRecord>>

export const isMovingTo = (
  planId: string,
  {nextPeriodPriceId, status = ''}: SubscriptionRecord = {},
) => nextPeriodPriceId === planId && StripeSubscriptionHelper.IsActiveStatus(status)

const listByName = (members: Members, userIds: Iterable<string>) =>
  [...userIds]
    .filter(userId => members[userId])
    .sort((one, other) => SortByFullName(members[one], members[other]))

/**
 * A plan's current members, and those who switch to it with their next billing period. Members whom a leader has
 * moved are in both lists until then.
 */
export const listPlanMembers = ({
  members,
  planId,
  subscriptions,
  userIds,
}: {
  members: Members
  planId: string
  subscriptions: Subscriptions
  userIds: ReadonlySet<string>
}) => ({
  current: listByName(members, userIds),
  future: listByName(
    members,
    Object.keys(subscriptions).filter(userId => isMovingTo(planId, subscriptions[userId])),
  ),
})

export const findByName = (members: Members, userIds: readonly string[], query: string) =>
  query.trim()
    ? userIds.filter(userId => FilterMemberByName(members[userId]?.fullName ?? '', query))
    : userIds

/** Describes a trial, a plan change or a pending payment; empty for members who pay for this plan. */
export const describePlanMember = ({
  paymentPending,
  planId,
  plans,
  status,
  subscription = {},
}: {
  /** the text for members who haven't paid for the plan yet */
  paymentPending: string
  planId: string
  plans: Readonly<Record<string, MembershipPlanRecord>>
  status: MembershipStatusRecord | undefined
  subscription: SubscriptionRecord | undefined
}) => {
  const {currentPeriodEndTimestamp: end = 0, nextPeriodPriceId = ''} = subscription
  if (subscription.status === 'trialing' && end)
    return t('planMembers:freeTrialUntil', {day: dayText(end)})
  if (status?.priceId !== planId && nextPeriodPriceId !== planId) return paymentPending
  const next = plans[nextPeriodPriceId]?.name ?? ''
  return nextPeriodPriceId && t('planMembers:movingTo', {planName: next, day: dayText(end)})
}
