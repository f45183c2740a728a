import type {AggregationPeriodDates} from '@/model/admin/metrics/aggregationPeriods'
import {type GroupMetricEvent, GroupMetricEventType} from '@/model/admin/metrics/GroupMetricEvent'
import type {PaymentRecord} from '@/model/payments/paymentRecords'
import {isEventPayment} from './payingMembers'

/** Whether the recent activity leaves out events of this type. */
export const FilterEventType = (type?: string) =>
  type === GroupMetricEventType.FREE_TRIAL_STARTED || type === GroupMetricEventType.FREE_TRIAL_ENDED

/** Membership changes and event payments in the period, newest first. */
export const listRecentActivity = (
  events: readonly GroupMetricEvent[],
  payments: readonly PaymentRecord[],
  {periodEnd, periodStart}: Pick<AggregationPeriodDates, 'periodEnd' | 'periodStart'>,
): GroupMetricEvent[] => {
  const isInPeriod = (time = 0) => time > periodStart && time < periodEnd
  const paid = payments
    .filter(
      payment =>
        isEventPayment(payment) &&
        (payment.amountInCents ?? 0) > 0 &&
        isInPeriod(payment.timestampPayment),
    )
    .map(({id = '', payerUserId = '', timestampPayment = 0}) => ({
      id,
      timestamp: timestampPayment,
      type: GroupMetricEventType.EVENT_PAYMENT,
      userId: payerUserId,
    }))
  const membershipEvents = events.filter(
    ({id, timestamp, type}) =>
      // Event payments are taken from the payment records.
      id &&
      type !== GroupMetricEventType.EVENT_PAYMENT &&
      !FilterEventType(type) &&
      isInPeriod(timestamp),
  )
  return [...paid, ...membershipEvents].sort(
    ({timestamp: one = 0}, {timestamp: other = 0}) => other - one,
  )
}
