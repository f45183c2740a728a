import {DAY} from '@/model/time/durations'
import type {SubscriptionRecord} from './membershipRecords'
import {ResolvePaidMembershipStatus, StripeSubscriptionHelper} from './membershipRules'

const now = Date.UTC(2026, 4, 20, 12)

beforeEach(() => jest.useFakeTimers({now}))
afterEach(() => jest.useRealTimers())

const subscription = (fields: Partial<SubscriptionRecord> = {}): SubscriptionRecord => ({
  currentPeriodEndTimestamp: now + DAY,
  currentPeriodStartTimestamp: now - 20 * DAY,
  priceId: 'plan',
  productId: 'product',
  status: 'active',
  ...fields,
})

it.each([
  ['an active one', {}, true],
  ['one at the very end of its period', {currentPeriodEndTimestamp: now}, true],
  ['one whose period is over', {currentPeriodEndTimestamp: now - 1}, false],
  ['one without a product', {productId: ''}, false],
  ['one never paid', {status: 'incomplete'}, false],
  [
    'one due for 13 days',
    {currentPeriodStartTimestamp: now - 14 * DAY + 1, status: 'past_due'},
    true,
  ],
  ['one due for 14 days', {currentPeriodStartTimestamp: now - 14 * DAY, status: 'past_due'}, false],
])('checks whether %s is valid', (_, fields, isValid) =>
  expect(StripeSubscriptionHelper.IsValidForProvisioning(subscription(fields))).toBe(isValid),
)

it('picks the valid subscription of a product, or else the one that ended last', () => {
  const valid = subscription()
  const early = subscription({currentPeriodEndTimestamp: now - 9 * DAY})
  const late = subscription({currentPeriodEndTimestamp: now - 2 * DAY})
  const find = (subscriptions: Record<string, SubscriptionRecord>) =>
    StripeSubscriptionHelper.ResolveBestSubscriptionForProduct('product', subscriptions)
  expect(find({early, late, valid})).toBe(valid)
  expect(find({early, late})).toBe(late)
  expect(find({other: subscription({productId: 'other'})})).toBeNull()
})

it('does not count the free plan as a paid membership', () => {
  expect(ResolvePaidMembershipStatus({priceId: 'free', status: 'active'})).toBe('none')
  expect(ResolvePaidMembershipStatus({priceId: 'plan', status: 'active'})).toBe('active')
  expect(ResolvePaidMembershipStatus(null)).toBe('none')
})
