import {startTranslations} from '@/translations/startTranslations'
import {describePlanMember, findByName, listPlanMembers} from './planMembers'

startTranslations()

const members = {
  ann: {fullName: 'Ann Åberg'},
  ben: {fullName: 'Ben Ito'},
  cho: {fullName: 'Cho Park'},
  émile: {fullName: 'Émile Roux'},
}
const moving = {nextPeriodPriceId: 'gold', priceId: 'basic', status: 'active'}

it('lists current and future members by name, and those whom a leader has moved in both lists', () => {
  const lists = listPlanMembers({
    members,
    planId: 'gold',
    subscriptions: {
      ann: {...moving, status: 'canceled'},
      ben: moving,
      cho: moving,
      gone: moving,
    },
    userIds: new Set(['émile', 'cho', 'former']),
  })
  expect(lists).toEqual({current: ['cho', 'émile'], future: ['ben', 'cho']})
})

it.each([
  ['', ['ann', 'ben', 'cho', 'émile']],
  ['emi', ['émile']],
  ['park', ['cho']],
  ['ben i', ['ben']],
  ['ito b', []],
])('filters members by "%s"', (query, found) =>
  expect(findByName(members, Object.keys(members), query)).toEqual(found),
)

const end = new Date(2027, 2, 1, 12).getTime()
it.each([
  [
    'on a trial',
    {currentPeriodEndTimestamp: end, status: 'trialing'},
    'Free trial until 2027-03-01',
  ],
  [
    'moving to this plan',
    {...moving, currentPeriodEndTimestamp: end},
    'Moving to Gold on 2027-03-01',
  ],
  ['assigned by an admin, without a subscription', undefined, 'pending'],
])('describes a member %s', (_, subscription, text) =>
  expect(
    describePlanMember({
      paymentPending: 'pending',
      planId: 'gold',
      plans: {gold: {name: 'Gold'}},
      status: undefined,
      subscription,
    }),
  ).toBe(text),
)

it('shows no description for a member who pays for the plan', () =>
  expect(
    describePlanMember({
      paymentPending: 'pending',
      planId: 'gold',
      plans: {},
      status: {priceId: 'gold'},
      subscription: {priceId: 'gold', status: 'active'},
    }),
  ).toBe(''))
