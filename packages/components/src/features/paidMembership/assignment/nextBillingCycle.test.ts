import {startTranslations} from '@/translations/startTranslations'
import {findNextBillingCycle} from './nextBillingCycle'

startTranslations()

const end = new Date(2099, 2, 5, 12).getTime()
const paid = {price: {amountInCents: 1200}}

it.each([
  ['a paying member', {}, paid, 'Mar 5th, 2099'],
  ['a member who has canceled', {cancelAtPeriodEnd: true}, paid, ''],
  ['a member with an exempt role', {paused: true}, paid, ''],
  ['a member on a free plan', {}, {price: {amountInCents: 0}}, ''],
])('finds the next billing day of %s', (_, fields, plan, day) => {
  const subscription = {currentPeriodEndTimestamp: end, status: 'active', ...fields}
  expect(findNextBillingCycle(subscription, plan)).toBe(day)
})
