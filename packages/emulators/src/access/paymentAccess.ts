import {isRecord} from '../checks.ts'
import {readPlan} from '../payments/memberships.ts'
import {findGroupOfAccount} from '../payments/payoutAccounts.ts'
import {
  anyone,
  allOf,
  isDeletion,
  anyOf,
  leader,
  member,
  nobody,
  self,
  signedIn,
  mayJoin,
  valueMatches,
} from './conditions.ts'
import type {AccessRule, Condition} from './conditions.ts'

/** Applies a condition to the group that is paid through the account. */
const inGroupOfAccount =
  (condition: Condition): Condition =>
  request => {
    const group = findGroupOfAccount(request.world.database, request.ids.account ?? '')
    return group !== undefined && condition({...request, group})
  }

const isPlanForSale: Condition = ({group, value, world}) =>
  typeof value === 'string' && readPlan(world.database, group, value)?.active === true

/** Otherwise anybody could create a group and send offers to all users. */
const listsKnownPeople =
  (list: string): Condition =>
  ({group, value, world: {database}}) =>
    Object.keys(isRecord(value) ? value : {}).every(userId =>
      [
        'communityMembers',
        'communityProspects',
        'stripe/subscriptions/membershipPlanRequests',
        list,
      ].some(place => database.read(`${place}/${group}/${userId}`) !== null),
    )

/** The highest timestamp that a JavaScript Date accepts. */
const maxTimestamp = 8.64e15

const isTrial = (value: unknown) =>
  isRecord(value) &&
  Object.entries(value).every(
    ([field, number]) =>
      ['freeTrialEnd', 'freeTrialNumDays'].includes(field) &&
      typeof number === 'number' &&
      Math.abs(number) < maxTimestamp,
  )
const areValidTrials = valueMatches(
  value => value === null || (isRecord(value) && Object.values(value).every(isTrial)),
)

const arePlanIds = valueMatches(
  value =>
    value === null ||
    (isRecord(value) && Object.values(value).every(planId => typeof planId === 'string')),
)

export const paymentAccess: readonly AccessRule[] = [
  ['stripe/users/$user', self, nobody],
  ['stripe/users/$user/paymentMethod', self, allOf(self, isDeletion)],
  ['stripe/userPayments|incompletePayments/$user', self, nobody],
  ['stripe/accounts/$account', inGroupOfAccount(member), nobody],
  ['stripe/payoutPlaces/$account', inGroupOfAccount(leader), nobody],
  ['stripe/communityToAccountMap/$group', member, nobody],
  ['stripe/communityPayments/$group', leader, nobody],
  ['stripe/eventPayments/$group/$/$user', self, nobody],
  ['stripe/oauth/$group', nobody, leader],
  ['stripe/subscriptions/byUser/$user', self, nobody],
  ['stripe/subscriptions/byGroup|membershipStatus/$group', leader, nobody],
  ['stripe/subscriptions/byGroup|membershipStatus/$group/$user', self, nobody],
  [
    'stripe/subscriptions/freeTrialOverrides/$group',
    leader,
    allOf(leader, areValidTrials, listsKnownPeople('stripe/subscriptions/freeTrialOverrides')),
  ],
  ['stripe/subscriptions/groupSettings/$group', member, nobody],
  [
    'stripe/subscriptions/membershipPlanAssignments/$group',
    leader,
    allOf(leader, arePlanIds, listsKnownPeople('stripe/subscriptions/membershipPlanAssignments')),
  ],
  ['stripe/subscriptions/membershipPlanAssignments/$group/$user', self, nobody],
  ['stripe/subscriptions/membershipPlanRequests/$group', leader, nobody],
  [
    'stripe/subscriptions/membershipPlanRequests/$group/$user',
    anyOf(self, leader),
    allOf(self, anyOf(isDeletion, allOf(signedIn, mayJoin, isPlanForSale))),
  ],
  ['stripe/subscriptions/membershipPlans/$', anyone, nobody],
]
