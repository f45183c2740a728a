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

/** What somebody did, each with how many days ago: a payment for an event, or a turn of their membership. */
type Story = [what: string, daysAgo: number][]
const tell = (story: Story, userId = 'ann') => {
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

it.each<[string, Story, string]>([
  ['a member of long standing', [[started, 100]], 'retained'],
  [
    'who comes back',
    [
      [started, 100],
      [ended, 40],
      ['paidMembershipRestarted', 10],
    ],
    'returned',
  ],
  ['who begins', [[started, 10]], 'new'],
  [
    'who begins and gives up',
    [
      [started, 10],
      [canceled, 3],
    ],
    'new lost',
  ],
  ['who pays for a first event', [['paidForEvent', 5]], 'new'],
  ['who paid for an event last month alone', [['paidForEvent', 35]], 'lost'],
  ['who paid for an event long ago', [['paidForEvent', 100]], ''],
  [
    'who pays for events now and then',
    [
      ['paidForEvent', 100],
      ['paidForEvent', 5],
    ],
    'returned',
  ],
  ['an event payment that is told as an event, too', [['eventPayment', 100]], ''],
  [
    'whose membership ended before they paid for an event',
    [
      [started, 100],
      [ended, 20],
      ['paidForEvent', 5],
    ],
    'retained',
  ],
  [
    'whose membership ended after it',
    [
      [started, 100],
      ['paidForEvent', 20],
      [ended, 5],
    ],
    'lost',
  ],
  [
    'whose payment is late',
    [
      [started, 100],
      ['paidMembershipPastDue', 5],
    ],
    'retained',
  ],
  [
    'who tries for free',
    [
      ['freeTrialStarted', 10],
      ['freeTrialEnded', 3],
    ],
    '',
  ],
  ['what happens at the bound', [[started, 28]], ''],
  [
    'a payment at a bound',
    [
      ['paidForEvent', 28],
      ['paidForEvent', 56],
    ],
    '',
  ],
])('counts %s', (_, story, expected) => {
  const metrics = membershipMetrics(tell(story))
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

it('lists an event payment once, and no trials, refunds or free places', () => {
  const {events, groupPayments} = tell([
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

it('sums what came in during the period, in one currency and less what was given back', () => {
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
