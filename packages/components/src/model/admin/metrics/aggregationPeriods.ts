/*
 * Turns a period and a moment into three timestamps: the start and end of the period, and the
 * start of the one before it. The switch does the calendar arithmetic, and two small builders add
 * the end, which is open for current periods and fixed for past ones. Labels are a separate
 * lookup.
 */
import {addDays, addMonths, startOfMonth, startOfYear} from '@/model/time/dates'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

/** Periods for metrics. A TypeScript enum, because it also maps numbers to names. */
export enum AggregationPeriod {
  NONE = 0,
  PAST_7_DAYS = 1,
  PAST_28_DAYS = 2,
  THIS_MONTH = 3,
  LAST_MONTH = 4,
  THIS_YEAR = 5,
  LAST_YEAR = 6,
}

/** The limits of a period and of the previous period, for comparison. Both limits are exclusive. */
export type AggregationPeriodDates = {
  /**
   * Infinity for current periods, so that they include events that happen while the screen is open.
   */
  periodEnd: number
  periodStart: number
  previousPeriodStart: number
}

const labels: Partial<Record<AggregationPeriod, TextKey>> = {
  [AggregationPeriod.PAST_7_DAYS]: 'adminMetrics:lastWeek',
  [AggregationPeriod.PAST_28_DAYS]: 'adminMetrics:last4Weeks',
  [AggregationPeriod.THIS_MONTH]: 'adminMetrics:thisMonth',
  [AggregationPeriod.LAST_MONTH]: 'adminMetrics:lastMonth',
  [AggregationPeriod.THIS_YEAR]: 'adminMetrics:thisYear',
  [AggregationPeriod.LAST_YEAR]: 'adminMetrics:lastYear',
}

/**
 * NONE has no entry in the map, so its label is empty.
 */
export const getAggregationPeriodLabel = (period: AggregationPeriod) => {
  const key = labels[period]
  return key ? t(key) : ''
}

const getCurrentPeriod = (
  previousPeriodStart: number,
  periodStart: number,
): AggregationPeriodDates => ({
  periodEnd: Infinity,
  periodStart,
  previousPeriodStart,
})

/**
 * The end is one millisecond before the next period starts, so neighbouring periods don't overlap.
 */
const getPastPeriod = (
  previousPeriodStart: number,
  periodStart: number,
  next: number,
): AggregationPeriodDates => ({periodEnd: next - 1, periodStart, previousPeriodStart})

export const getAggregationPeriodDates = (
  period: AggregationPeriod,
  now = Date.now(),
): AggregationPeriodDates => {
  // The offset counts whole months from now. On 31 March, month(-1) first goes to 28 February and
  // then to 1 February.
  const month = (offset: number) => startOfMonth(addMonths(now, offset))
  const year = (offset: number) => startOfYear(addMonths(now, 12 * offset))
  switch (period) {
    // Rolling periods keep the time of day: at 9:00 on 31 March this one starts at 9:00 on 24
    // March.
    case AggregationPeriod.PAST_7_DAYS:
      return getCurrentPeriod(addDays(now, -14), addDays(now, -7))
    case AggregationPeriod.PAST_28_DAYS:
      return getCurrentPeriod(addDays(now, -56), addDays(now, -28))
    case AggregationPeriod.THIS_MONTH:
      return getCurrentPeriod(month(-1), month(0))
    case AggregationPeriod.LAST_MONTH:
      return getPastPeriod(month(-2), month(-1), month(0))
    case AggregationPeriod.THIS_YEAR:
      return getCurrentPeriod(year(-1), year(0))
    case AggregationPeriod.LAST_YEAR:
      return getPastPeriod(year(-2), year(-1), year(0))
    default:
      // Starts at 0 with an open end, so the period covers everything and the previous one is
      // empty.
      return getCurrentPeriod(0, 0)
  }
}
