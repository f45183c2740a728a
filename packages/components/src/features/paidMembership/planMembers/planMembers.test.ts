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

it('lists each member once, by name, and nobody who has left', () => {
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
  expect(lists).toEqual({current: ['cho', 'émile'], future: ['ben']})
})

it.each([
  ['', ['ann', 'ben', 'cho', 'émile']],
  ['emi', ['émile']],
  ['park', ['cho']],
  ['ben i', ['ben']],
  ['ito b', []],
])('finds "%s"', (query, found) =>
  expect(findByName(members, Object.keys(members), query)).toEqual(found),
)

const end = new Date(2027, 2, 1, 12).getTime()
it.each([
  ['on trial', {currentPeriodEndTimestamp: end, status: 'trialing'}, 'Free trial until 2027-03-01'],
  ['moving here', {...moving, currentPeriodEndTimestamp: end}, 'Moving to Gold on 2027-03-01'],
  ['put here by an admin, and paying nothing', undefined, 'pending'],
])('tells of somebody %s', (_, subscription, text) =>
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

it('has nothing to tell of somebody who pays the plan', () =>
  expect(
    describePlanMember({
      paymentPending: 'pending',
      planId: 'gold',
      plans: {},
      status: {priceId: 'gold'},
      subscription: {priceId: 'gold', status: 'active'},
    }),
  ).toBe(''))
