import {isRecord} from '../checks.ts'
import {readPlan} from '../payments/memberships.ts'
import {findGroupOfAccount} from '../payments/payoutAccounts.ts'
import {
  anyone,
  both,
  clearing,
  either,
  leader,
  member,
  nobody,
  self,
  signedIn,
  welcome,
  written,
} from './conditions.ts'
import type {AccessRule, Condition} from './conditions.ts'

/** Somebody in the group that is paid through the account. */
const ofAccount =
  (who: Condition): Condition =>
  request => {
    const group = findGroupOfAccount(request.world.database, request.ids.account ?? '')
    return group !== undefined && who({...request, group})
  }

const ofSoldPlan: Condition = ({group, value, world}) =>
  typeof value === 'string' && readPlan(world.database, group, value)?.active === true

/** Otherwise anybody could found a group and send offers to the whole world. */
const ofKnownPeople =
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

/** The last moment that a calendar has: a later one would be no date on anybody's phone. */
const endOfTime = 8.64e15

const isTrial = (value: unknown) =>
  isRecord(value) &&
  Object.entries(value).every(
    ([field, number]) =>
      ['freeTrialEnd', 'freeTrialNumDays'].includes(field) &&
      typeof number === 'number' &&
      Math.abs(number) < endOfTime,
  )
const trials = written(
  value => value === null || (isRecord(value) && Object.values(value).every(isTrial)),
)

const planIds = written(
  value =>
    value === null ||
    (isRecord(value) && Object.values(value).every(planId => typeof planId === 'string')),
)

export const paymentAccess: readonly AccessRule[] = [
  ['stripe/users/$user', self, nobody],
  ['stripe/users/$user/paymentMethod', self, both(self, clearing)],
  ['stripe/userPayments|incompletePayments/$user', self, nobody],
  ['stripe/accounts/$account', ofAccount(member), nobody],
  ['stripe/payoutPlaces/$account', ofAccount(leader), nobody],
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
    both(leader, trials, ofKnownPeople('stripe/subscriptions/freeTrialOverrides')),
  ],
  ['stripe/subscriptions/groupSettings/$group', member, nobody],
  [
    'stripe/subscriptions/membershipPlanAssignments/$group',
    leader,
    both(leader, planIds, ofKnownPeople('stripe/subscriptions/membershipPlanAssignments')),
  ],
  ['stripe/subscriptions/membershipPlanAssignments/$group/$user', self, nobody],
  ['stripe/subscriptions/membershipPlanRequests/$group', leader, nobody],
  [
    'stripe/subscriptions/membershipPlanRequests/$group/$user',
    either(self, leader),
    both(self, either(clearing, both(signedIn, welcome, ofSoldPlan))),
  ],
  ['stripe/subscriptions/membershipPlans/$', anyone, nobody],
]
