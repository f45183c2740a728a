import {GroupMetricEventType} from '@/model/admin/metrics/GroupMetricEvent'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

/** Some event types have no title. */
const titles: Partial<Record<string, TextKey>> = {
  [GroupMetricEventType.EVENT_PAYMENT]: 'adminMetrics:turnEventPayment',
  [GroupMetricEventType.PAID_MEMBERSHIP_ENDED]: 'adminMetrics:turnCanceled',
  [GroupMetricEventType.PAID_MEMBERSHIP_NOW_CURRENT]: 'adminMetrics:turnStarted',
  [GroupMetricEventType.PAID_MEMBERSHIP_PAUSED]: 'adminMetrics:turnPaused',
  [GroupMetricEventType.PAID_MEMBERSHIP_RESTARTED]: 'adminMetrics:turnStarted',
  [GroupMetricEventType.PAID_MEMBERSHIP_STARTED]: 'adminMetrics:turnStarted',
  [GroupMetricEventType.PAID_MEMBERSHIP_UNCANCELED_BY_USER]: 'adminMetrics:turnStarted',
}

export const GroupMetricEventTypeAsString = (type = '') => {
  const title = titles[type]
  return title ? t(title) : ''
}
