import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {newPlan, resolvePriceError, toPlanForm, toPlanUpdates} from './planForm'

const plan = (fields: MembershipPlanRecord = {}): MembershipPlanRecord => ({
  id: 'plan',
  name: 'Singer',
  price: {amountInCents: 3950, currency: 'usd', interval: 'month', intervalCount: 1},
  ...fields,
})

it.each([
  ['usd', 15, 1500],
  ['jpy', 1500, 1500],
])('converts a price in %s to the smallest unit', (currency, price, amountInCents) =>
  expect(toPlanUpdates({...newPlan, price}, currency)).toMatchObject({amountInCents, currency}),
)

it.each([
  ['a fee with cents', plan({firstIntervalAdjustment: {amountInCents: 1250}}), 3950, 1250],
  [
    'a fee in yen',
    plan({firstIntervalAdjustment: {amountInCents: 1500}, price: {currency: 'jpy'}}),
    0,
    1500,
  ],
])('keeps %s if it wasn’t edited', (_, stored, amountInCents, initiationFeeInCents) =>
  expect(toPlanUpdates(toPlanForm(stored), stored.price?.currency ?? '')).toMatchObject({
    amountInCents,
    initiationFeeInCents,
  }),
)

it('sends no fee after it is switched off', () => {
  const form = toPlanForm(plan({firstIntervalAdjustment: {amountInCents: 1250}}))
  expect(form.hasInitiationFee).toBe(true)
  const withoutFee = toPlanUpdates({...form, hasInitiationFee: false}, 'usd')
  expect(withoutFee.initiationFeeInCents).toBe(0)
})

it.each([
  ['month', 1, 'month'],
  ['month', 2, 'month'],
  ['month', 3, 'quarter'],
  ['month', 6, 'sixMonths'],
  ['year', 3, 'year'],
] as const)('maps the interval "%s" × %d to "%s"', (interval, intervalCount, expected) =>
  expect(toPlanForm(plan({price: {interval, intervalCount}})).billingInterval).toBe(expected),
)

it.each([
  ['usd', 299, true, 'TooLow'],
  ['usd', 300, true, undefined],
  ['usd', 500_001, true, 'TooHigh'],
  ['jpy', 299, true, 'TooLow'],
  ['mxn', 5900, true, 'TooLow'],
  ['usd', 0, false, undefined],
])(
  'validates a price in %s: %d (minimum enforced: %s) is %s',
  (currency, amountInCents, enforceMinimum, expected) =>
    expect(
      resolvePriceError({amountInCents, currency, enforceMinimum})?.key.replace(/.*Error/, ''),
    ).toBe(expected),
)
