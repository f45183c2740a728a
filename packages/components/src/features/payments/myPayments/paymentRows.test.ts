import type {PaymentRecord} from '@/model/payments/paymentRecords'
import {startTranslations} from '@/translations/startTranslations'
import {getPaymentDescription, sortPayments} from './paymentRows'

startTranslations()

it.each<[string, PaymentRecord, string]>([
  ['an event', {eventName: 'Picnic', type: 'groupMembership'}, 'Picnic'],
  ['a membership', {communityName: 'Choir', type: 'groupMembership'}, 'Recurring membership'],
  ['a group', {communityName: 'Choir', type: 'donation'}, 'Choir'],
  ['nothing in particular', {type: 'refund'}, 'Payment'],
])('describes a payment for %s', (_, payment, description) =>
  expect(getPaymentDescription(payment, 'Recurring membership')).toBe(description),
)

it('sorts payments by date, newest first, and those without a date last', () => {
  const times = [undefined, 100, 300].map((timestampPayment, id) => ({id, timestampPayment}))
  expect(
    sortPayments(Object.fromEntries(times.map(one => [one.id, one]))).map(({id}) => id),
  ).toEqual([2, 1, 0])
})
