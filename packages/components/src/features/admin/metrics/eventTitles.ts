import {englishTexts} from '../../../model/admin/englishTexts'
import {GroupMetricEventType} from '../../../model/admin/metrics/GroupMetricEvent'

const {canceled, eventPayment, paused, started} = englishTexts.membershipTurns

/** A few turns have no words of their own. */
const titles: Partial<Record<string, string>> = {
  [GroupMetricEventType.EVENT_PAYMENT]: eventPayment,
  [GroupMetricEventType.PAID_MEMBERSHIP_ENDED]: canceled,
  [GroupMetricEventType.PAID_MEMBERSHIP_NOW_CURRENT]: started,
  [GroupMetricEventType.PAID_MEMBERSHIP_PAUSED]: paused,
  [GroupMetricEventType.PAID_MEMBERSHIP_RESTARTED]: started,
  [GroupMetricEventType.PAID_MEMBERSHIP_STARTED]: started,
  [GroupMetricEventType.PAID_MEMBERSHIP_UNCANCELED_BY_USER]: started,
}

export const GroupMetricEventTypeAsString = (type = '') => titles[type] ?? ''
