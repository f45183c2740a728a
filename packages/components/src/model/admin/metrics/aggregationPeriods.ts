import {addDays, addMonths, startOfMonth, startOfYear} from '@/model/time/dates'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

/** The stretches of time that figures are about. Each name also stands under its number. */
export enum AggregationPeriod {
  NONE = 0,
  PAST_7_DAYS = 1,
  PAST_28_DAYS = 2,
  THIS_MONTH = 3,
  LAST_MONTH = 4,
  THIS_YEAR = 5,
  LAST_YEAR = 6,
}

/** A period, and the one before it that it is compared with; what happens at a bound is in neither. */
export type AggregationPeriodDates = {
  /** Infinity for a period that still runs: what happens while a screen is open belongs to it. */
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

export const getAggregationPeriodLabel = (period: AggregationPeriod) => {
  const key = labels[period]
  return key ? t(key) : ''
}

const running = (previousPeriodStart: number, periodStart: number): AggregationPeriodDates => ({
  periodEnd: Infinity,
  periodStart,
  previousPeriodStart,
})

const past = (
  previousPeriodStart: number,
  periodStart: number,
  next: number,
): AggregationPeriodDates => ({periodEnd: next - 1, periodStart, previousPeriodStart})

export const getAggregationPeriodDates = (
  period: AggregationPeriod,
  now = Date.now(),
): AggregationPeriodDates => {
  const month = (offset: number) => startOfMonth(addMonths(now, offset))
  const year = (offset: number) => startOfYear(addMonths(now, 12 * offset))
  switch (period) {
    case AggregationPeriod.PAST_7_DAYS:
      return running(addDays(now, -14), addDays(now, -7))
    case AggregationPeriod.PAST_28_DAYS:
      return running(addDays(now, -56), addDays(now, -28))
    case AggregationPeriod.THIS_MONTH:
      return running(month(-1), month(0))
    case AggregationPeriod.LAST_MONTH:
      return past(month(-2), month(-1), month(0))
    case AggregationPeriod.THIS_YEAR:
      return running(year(-1), year(0))
    case AggregationPeriod.LAST_YEAR:
      return past(year(-2), year(-1), year(0))
    default:
      return running(0, 0)
  }
}
