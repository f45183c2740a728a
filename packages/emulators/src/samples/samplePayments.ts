import {DAY, HOUR} from '../durations.ts'
import {joinGroup, leaveGroup} from '../records/groupMembers.ts'
import {readGroup} from '../records/groups.ts'
import type {World} from '../World.ts'
import {neighbour, samplePeople} from './samplePeople.ts'

const choir = 'sample-choir'

type MembershipHistory = {
  /** membership events, and how many days ago they happened */
  events: [type: string, daysAgo: number][]
  /** series of monthly payments: days since the last one, and their number */
  fees?: [lastDaysAgo: number, count: number][]
  userId: string
}

/**
 * The expected metrics of the last four weeks: 4 members pay (1 stayed, 1 came back, 3 are new, of whom 1 has
 * left again) and 6 are lost; four weeks ago, 6 paid. Income is $91, after $66 in the four weeks before.
 */
const choirHistories: MembershipHistory[] = [
  {events: [['paidMembershipStarted', 13]], userId: samplePeople.supporter.userId},
  {
    events: [
      ['paidMembershipStarted', 400],
      ['paidMembershipEnded', 130],
      ['paidMembershipRestarted', 10],
    ],
    fees: [
      [10, 1],
      [160, 9],
    ],
    userId: neighbour(3),
  },
  {
    events: [
      ['paidMembershipStarted', 378],
      ['paidMembershipCanceledByUser', 5],
    ],
    fees: [[18, 13]],
    userId: neighbour(4),
  },
  {
    events: [
      ['paidMembershipStarted', 96],
      ['paidMembershipCanceledByUser', 20],
      ['paidMembershipEnded', 6],
    ],
    fees: [[36, 3]],
    userId: neighbour(5),
  },
  {
    events: [
      ['paidMembershipStarted', 394],
      ['paidMembershipPastDue', 4],
    ],
    fees: [[34, 13]],
    userId: neighbour(6),
  },
  {
    events: [
      ['paidMembershipStarted', 176],
      ['paidMembershipPastDue', 26],
      ['paidMembershipEnded', 12],
    ],
    fees: [[56, 5]],
    userId: neighbour(7),
  },
  {
    events: [
      ['paidMembershipStarted', 195],
      ['paidMembershipPaused', 9],
    ],
    fees: [[15, 7]],
    userId: neighbour(8),
  },
  {events: [['freeTrialStarted', 5]], userId: neighbour(9)},
  {
    events: [
      ['freeTrialStarted', 17],
      ['freeTrialEnded', 3],
    ],
    userId: neighbour(10),
  },
  {
    events: [
      ['paidMembershipStarted', 20],
      ['paidMembershipEnded', 8],
    ],
    fees: [[20, 1]],
    userId: neighbour(12),
  },
  {
    events: [
      ['paidMembershipStarted', 340],
      ['paidMembershipEnded', 200],
    ],
    fees: [[220, 5]],
    userId: neighbour(14),
  },
]

const otherPayments = [
  {amountInCents: 2500, daysAgo: 3, type: 'donation', userId: neighbour(6)},
  {amountInCents: -1200, daysAgo: 4, type: 'refund', userId: neighbour(4)},
  ...[
    {daysAgo: 5, userId: neighbour(9)},
    {daysAgo: 35, userId: neighbour(10)},
  ].map(one => ({...one, amountInCents: 1800, eventName: 'Voice workshop', type: 'eventPayment'})),
]

/** Members who have paid each month for the given number of months. */
const createSteadyPayers = (
  ends: [userIndex: number, daysLeft: number][],
  months: number,
): MembershipHistory[] =>
  ends.map(([index, daysLeft]) => ({
    events: [['paidMembershipStarted', 30 * months - daysLeft]],
    fees: [[30 - daysLeft, months]],
    userId: neighbour(index),
  }))

/** Adds payments and membership events of more than a year. */
export function addPaymentHistory({database}: World) {
  // Three hours earlier, so that daylight saving time can't move an event to another day.
  const now = Date.now() - 3 * HOUR

  const addHistory = (groupId: string, fee: number, histories: MembershipHistory[]) => {
    const {communityName, presentmentCurrency: currency} = readGroup(database, groupId) ?? {}
    const payments = histories.flatMap(({fees = [], userId}) =>
      fees.flatMap(([lastDaysAgo, count]) =>
        Array.from({length: count}, (_, index) => ({
          amountInCents: fee,
          daysAgo: lastDaysAgo + 30 * index,
          type: 'groupMembership',
          userId,
        })),
      ),
    )
    const changes: Record<string, unknown> = {}
    for (const {daysAgo, userId, ...fields} of [
      ...payments,
      ...(groupId === choir ? otherPayments : []),
    ]) {
      const id = `${groupId}-${userId}-${daysAgo}`
      const payment = {
        ...fields,
        communityId: groupId,
        communityName,
        currency,
        id,
        payerUserId: userId,
        timestampPayment: now - daysAgo * DAY,
      }
      changes[`stripe/communityPayments/${groupId}/${id}`] = payment
      changes[`stripe/userPayments/${userId}/${id}`] = payment
    }
    // Replaces the events that were recorded while the samples were created.
    changes[`communityAdminMetrics/${groupId}/rawEvents`] = Object.fromEntries(
      histories.flatMap(({events, userId}) =>
        events.map(([type, daysAgo]) => [
          `${userId}-${daysAgo}`,
          {timestamp: now - daysAgo * DAY, type, userId},
        ]),
      ),
    )
    database.write(changes)
  }

  for (const [index, joinedDaysAgo, leftDaysAgo] of [
    [12, 20, 8],
    [14, 340, 200],
  ] as const) {
    const userId = neighbour(index)
    joinGroup(database, choir, userId, {skipsOnboarding: true, joinedAt: now - joinedDaysAgo * DAY})
    leaveGroup(database, choir, userId)
    database.write({
      [`communityAlumni/${choir}/${userId}/timestampCreation`]: now - leftDaysAgo * DAY,
    })
  }
  addHistory(choir, 1200, choirHistories)
  addHistory(
    'sample-climbers',
    2400,
    createSteadyPayers(
      [11, 15, 19, 28].map(index => [index, index]),
      3,
    ),
  )
  addHistory('sample-tea', 1500, createSteadyPayers([[18, 8]], 2))
}
