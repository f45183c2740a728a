import type {GroupMetricEvent} from '@/model/admin/metrics/GroupMetricEvent'
import type {PaymentRecord} from '@/model/payments/paymentRecords'
import {DAY} from '@/model/time/durations'
import {membershipMetrics} from './payingMembers'
import {listRecentActivity} from './recentActivity'
import {SumRevenueInPeriod} from './revenue'

const now = Date.parse('2026-12-23T12:00:00Z')
const period = {
  periodEnd: Infinity,
  periodStart: now - 28 * DAY,
  previousPeriodStart: now - 56 * DAY,
}

/** A user's event payments and membership changes. */
type UserHistory = [what: string, daysAgo: number][]
const createInput = (story: UserHistory, userId = 'ann') => {
  const events: GroupMetricEvent[] = []
  const groupPayments: PaymentRecord[] = []
  for (const [what, daysAgo] of story) {
    const timestamp = now - daysAgo * DAY
    if (what === 'paidForEvent') {
      const payment = {amountInCents: 900, payerUserId: userId, timestampPayment: timestamp}
      groupPayments.push({...payment, id: `p${daysAgo}`, type: 'eventPayment'})
    } else {
      events.push({id: `e${daysAgo}`, timestamp, type: what as GroupMetricEvent['type'], userId})
    }
  }
  return {...period, events, groupPayments}
}

const [started, canceled, ended] = [
  'paidMembershipStarted',
  'paidMembershipCanceledByUser',
  'paidMembershipEnded',
]

it.each<[string, UserHistory, string]>([
  ['a long-time paying member', [[started, 100]], 'retained'],
  [
    'a member who restarts',
    [
      [started, 100],
      [ended, 40],
      ['paidMembershipRestarted', 10],
    ],
    'returned',
  ],
  ['a new member', [[started, 10]], 'new'],
  [
    'a new member who cancels',
    [
      [started, 10],
      [canceled, 3],
    ],
    'new lost',
  ],
  ['a first event payment', [['paidForEvent', 5]], 'new'],
  ['a single event payment in the previous period', [['paidForEvent', 35]], 'lost'],
  ['an old event payment', [['paidForEvent', 100]], ''],
  [
    'an old and a current event payment',
    [
      ['paidForEvent', 100],
      ['paidForEvent', 5],
    ],
    'returned',
  ],
  ['a metric event about an event payment', [['eventPayment', 100]], ''],
  [
    'an event payment after the membership has ended',
    [
      [started, 100],
      [ended, 20],
      ['paidForEvent', 5],
    ],
    'retained',
  ],
  [
    'an event payment before the membership has ended',
    [
      [started, 100],
      ['paidForEvent', 20],
      [ended, 5],
    ],
    'lost',
  ],
  [
    'a past due membership',
    [
      [started, 100],
      ['paidMembershipPastDue', 5],
    ],
    'retained',
  ],
  [
    'a free trial',
    [
      ['freeTrialStarted', 10],
      ['freeTrialEnded', 3],
    ],
    '',
  ],
  ['a membership that starts exactly at the period start', [[started, 28]], ''],
  [
    'payments exactly at the period starts',
    [
      ['paidForEvent', 28],
      ['paidForEvent', 56],
    ],
    '',
  ],
])('classifies %s', (_, story, expected) => {
  const metrics = membershipMetrics(createInput(story))
  const {churnedUserIds, newUserIds, retainedUserIds, returnedUserIds} = metrics
  const counted = {
    lost: churnedUserIds,
    new: newUserIds,
    retained: retainedUserIds,
    returned: returnedUserIds,
  }
  const names = Object.entries(counted).flatMap(([name, ids]) => ids.map(() => name))
  expect(names.toSorted()).toEqual(expected.split(' ').filter(Boolean).toSorted())
  const newAndLost = newUserIds.filter(id => churnedUserIds.includes(id)).length
  expect(metrics.totalPaidAtPeriodEnd).toBe(
    retainedUserIds.length + returnedUserIds.length + newUserIds.length - newAndLost,
  )
})

it('lists an event payment once, and leaves out trials, refunds and free events', () => {
  const {events, groupPayments} = createInput([
    ['paidForEvent', 5],
    ['eventPayment', 5],
    ['freeTrialStarted', 4],
    [started, 3],
    [ended, 30],
  ])
  const others: PaymentRecord[] = [
    {amountInCents: -900, id: 'back', timestampPayment: now - DAY, type: 'refund'},
    {amountInCents: 0, id: 'free', timestampPayment: now - DAY, type: 'eventPayment'},
  ]
  const activity = listRecentActivity(events, [...groupPayments, ...others], period)
  expect(activity.map(({id}) => id)).toEqual(['e3', 'p5'])
})

it('sums the revenue of a period in one currency, less refunds', () => {
  const pay = (amountInCents: number, daysAgo: number, currency?: string): PaymentRecord => ({
    amountInCents,
    currency,
    timestampPayment: now - daysAgo * DAY,
  })
  const payments = [pay(5000, 3, 'usd'), pay(700, 2), pay(-2000, 1, 'usd'), pay(900, 1, 'jpy')]
  const atBound = pay(100, 28, 'usd')
  const {periodEnd, periodStart} = period
  expect(SumRevenueInPeriod('usd', [...payments, atBound], periodStart, periodEnd)).toBe(3700)
})
