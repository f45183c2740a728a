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

/** Who is on a plan, and who comes to it with their next period; each member stands in one list. */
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
    Object.keys(subscriptions).filter(
      userId => !userIds.has(userId) && isMovingTo(planId, subscriptions[userId]),
    ),
  ),
})

export const findByName = (members: Members, userIds: readonly string[], query: string) =>
  query.trim()
    ? userIds.filter(userId => FilterMemberByName(members[userId]?.fullName ?? '', query))
    : userIds

/** What a member's row says of their payments; empty for those who simply pay this plan. */
export const describePlanMember = ({
  paymentPending,
  planId,
  plans,
  status,
  subscription = {},
}: {
  /** the words for somebody who has not paid for the plan yet */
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
