import type {AggregationPeriodDates} from '@/model/admin/metrics/aggregationPeriods'
import {type GroupMetricEvent, GroupMetricEventType} from '@/model/admin/metrics/GroupMetricEvent'
import {PaymentType, type PaymentRecord} from '@/model/payments/paymentRecords'

export type PaidMemberMetricsInput = AggregationPeriodDates & {
  /** Oldest first. */
  events: readonly GroupMetricEvent[]
  groupPayments: readonly PaymentRecord[]
}

export type PaidMemberMetrics = {
  /** Users who pay at the end of the period. */
  allPayingUserIds: string[]
  /** Users who paid at the start or joined during the period, and no longer pay at its end. */
  churnedUserIds: string[]
  /** Users who paid for the first time during the period, including those who have stopped since. */
  newUserIds: string[]
  /** Users who pay at the start and at the end of the period. */
  retainedUserIds: string[]
  /** Users who pay at the end but not at the start, and had paid before. */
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
const endingTypes = new Set<string>([
  GroupMetricEventType.PAID_MEMBERSHIP_CANCELED_BY_USER,
  GroupMetricEventType.PAID_MEMBERSHIP_ENDED,
  GroupMetricEventType.PAID_MEMBERSHIP_PAUSED,
])

/** Excludes event payments: they are counted from the payment records. */
export const isPaidEventType = (type: string) => payingTypes.has(type)
export const isMemberChurnedEventType = (type: string) => endingTypes.has(type)

export const isEventPayment = ({type}: PaymentRecord) =>
  type === PaymentType.EVENT_PAYMENT || type === PaymentType.EVENT_DONATION

const listEventPayments = (payments: readonly PaymentRecord[]) =>
  payments
    .filter(payment => payment.payerUserId && payment.timestampPayment && isEventPayment(payment))
    .sort(({timestampPayment: one = 0}, {timestampPayment: other = 0}) => one - other)

export const membershipMetrics = ({
  events,
  groupPayments,
  periodEnd,
  periodStart,
  previousPeriodStart,
}: PaidMemberMetricsInput): PaidMemberMetrics => {
  const earlierPayers = new Set<string>()
  const atStart = new Set<string>()
  const atEnd = new Set<string>()
  const newPayers = new Set<string>()
  const isInPeriod = (time: number) => time > periodStart && time < periodEnd

  const addPayerInPeriod = (userId: string) => {
    if (!atStart.has(userId) && !earlierPayers.has(userId)) newPayers.add(userId)
    atEnd.add(userId)
  }

  /** An event payment counts only for the period in which it was made. */
  const countPayment = ({payerUserId = '', timestampPayment: time = 0}: PaymentRecord) => {
    if (time < previousPeriodStart) earlierPayers.add(payerUserId)
    else if (time > previousPeriodStart && time < periodStart) atStart.add(payerUserId)
    else if (isInPeriod(time)) addPayerInPeriod(payerUserId)
  }

  const countEvent = ({timestamp: time = 0, type = '', userId = ''}: GroupMetricEvent) => {
    const isPaid = isPaidEventType(type)
    if (!time || !userId || !(isPaid || isMemberChurnedEventType(type))) return
    if (time < periodStart) {
      for (const payers of [atStart, atEnd]) {
        if (isPaid) payers.add(userId)
        else payers.delete(userId)
      }
      if (isPaid && time < previousPeriodStart) earlierPayers.add(userId)
    } else if (isInPeriod(time)) {
      if (isPaid) addPayerInPeriod(userId)
      else atEnd.delete(userId)
    }
  }

  // Processes events and payments in chronological order: a user may pay for an event after their membership
  // has ended.
  const payments = listEventPayments(groupPayments)
  let counted = 0
  const countPaymentsUntil = (end: number) => {
    for (; counted < payments.length; counted += 1) {
      const payment = payments[counted]
      if (!payment || (payment.timestampPayment ?? 0) > end) return
      countPayment(payment)
    }
  }
  for (const event of events) {
    countPaymentsUntil(event.timestamp ?? 0)
    countEvent(event)
  }
  countPaymentsUntil(Infinity)

  const allPayingUserIds = [...atEnd]
  const newUserIds = [...newPayers]
  return {
    allPayingUserIds,
    churnedUserIds: [...newUserIds, ...atStart].filter(userId => !atEnd.has(userId)),
    newUserIds,
    retainedUserIds: allPayingUserIds.filter(userId => atStart.has(userId)),
    returnedUserIds: allPayingUserIds.filter(
      userId => !atStart.has(userId) && !newPayers.has(userId),
    ),
    totalPaidAtPeriodEnd: atEnd.size,
    totalPaidAtPeriodStart: atStart.size,
  }
}
