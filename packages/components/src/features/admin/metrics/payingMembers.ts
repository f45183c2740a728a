import {PaymentType, type PaymentRecord} from '../../payments/paymentRecords'
import type {AggregationPeriodDates} from './aggregationPeriods'
import {type GroupMetricEvent, GroupMetricEventType} from './GroupMetricEvent'

export type PaidMemberMetricsInput = AggregationPeriodDates & {
  /** The oldest first. */
  events: readonly GroupMetricEvent[]
  groupPayments: readonly PaymentRecord[]
}

export type PaidMemberMetrics = {
  /** Who pays at the end of the period. */
  allPayingUserIds: string[]
  /** Lost: they paid at the start, or began during the period, and pay no more at its end. */
  churnedUserIds: string[]
  /** Who began during the period and had never paid before, also where they have stopped again. */
  newUserIds: string[]
  /** Who pays at both ends of the period. */
  retainedUserIds: string[]
  /** Who pays at the end and not at the start, and had paid before. */
  returnedUserIds: string[]
  totalPaidAtPeriodEnd: number
  totalPaidAtPeriodStart: number
}

const payingTypes = new Set<string>([
  GroupMetricEventType.PAID_MEMBERSHIP_NOW_CURRENT,
  GroupMetricEventType.PAID_MEMBERSHIP_RESTARTED,
  GroupMetricEventType.PAID_MEMBERSHIP_STARTED,
  GroupMetricEventType.PAID_MEMBERSHIP_UNCANCELED_BY_USER,
])
const churningTypes = new Set<string>([
  GroupMetricEventType.PAID_MEMBERSHIP_CANCELED_BY_USER,
  GroupMetricEventType.PAID_MEMBERSHIP_ENDED,
  GroupMetricEventType.PAID_MEMBERSHIP_PAUSED,
])

/** Payments for events count as well, and are told by the payments themselves. */
export const isPaidEventType = (type: string) => payingTypes.has(type)
export const isMemberChurnedEventType = (type: string) => churningTypes.has(type)

export const isEventPayment = ({type}: PaymentRecord) =>
  type === PaymentType.EVENT_PAYMENT || type === PaymentType.EVENT_DONATION

type Turn = {kind: 'ends' | 'event' | 'pays'; time: number; userId: string}

/** What makes and ends payers, in the order of time: whoever ended a membership may still pay after it. */
const listTurns = ({events, groupPayments}: PaidMemberMetricsInput): Turn[] => {
  const turns: Turn[] = []
  for (const payment of groupPayments) {
    const {payerUserId: userId, timestampPayment: time} = payment
    if (userId && time && isEventPayment(payment)) turns.push({kind: 'event', time, userId})
  }
  for (const {timestamp: time, type = '', userId} of events) {
    if (!time || !userId) continue
    if (isPaidEventType(type)) turns.push({kind: 'pays', time, userId})
    else if (isMemberChurnedEventType(type)) turns.push({kind: 'ends', time, userId})
  }
  return turns.sort((one, other) => one.time - other.time)
}

export const membershipMetrics = (input: PaidMemberMetricsInput): PaidMemberMetrics => {
  const {periodEnd, periodStart, previousPeriodStart} = input
  const earlierPayers = new Set<string>()
  const atStart = new Set<string>()
  const atEnd = new Set<string>()
  const newPayers = new Set<string>()

  const pay = (userId: string) => {
    if (!atStart.has(userId) && !earlierPayers.has(userId)) newPayers.add(userId)
    atEnd.add(userId)
  }

  for (const {kind, time, userId} of listTurns(input)) {
    const isInPeriod = time > periodStart && time < periodEnd
    if (kind === 'event') {
      // It makes a payer of them for the period in which it falls, and no longer.
      if (time < previousPeriodStart) earlierPayers.add(userId)
      else if (time > previousPeriodStart && time < periodStart) atStart.add(userId)
      else if (isInPeriod) pay(userId)
    } else if (time < periodStart) {
      for (const payers of [atStart, atEnd]) {
        if (kind === 'pays') payers.add(userId)
        else payers.delete(userId)
      }
      if (kind === 'pays' && time < previousPeriodStart) earlierPayers.add(userId)
    } else if (isInPeriod) {
      if (kind === 'pays') pay(userId)
      else atEnd.delete(userId)
    }
  }

  const allPayingUserIds = [...atEnd]
  const newUserIds = [...newPayers]
  const comers = allPayingUserIds.filter(userId => !atStart.has(userId))
  return {
    allPayingUserIds,
    churnedUserIds: [...newUserIds, ...atStart].filter(userId => !atEnd.has(userId)),
    newUserIds,
    retainedUserIds: allPayingUserIds.filter(userId => atStart.has(userId)),
    returnedUserIds: comers.filter(userId => !newPayers.has(userId)),
    totalPaidAtPeriodEnd: atEnd.size,
    totalPaidAtPeriodStart: atStart.size,
  }
}
