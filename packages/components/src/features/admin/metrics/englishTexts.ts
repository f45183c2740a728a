import {GroupMetricEventType} from './GroupMetricEvent'

/** These stay English in every language. A few turns have no words of their own. */
const titles: Partial<Record<string, string>> = {
  [GroupMetricEventType.EVENT_PAYMENT]: 'Event payment',
  [GroupMetricEventType.PAID_MEMBERSHIP_ENDED]: 'Membership canceled',
  [GroupMetricEventType.PAID_MEMBERSHIP_NOW_CURRENT]: 'Membership started',
  [GroupMetricEventType.PAID_MEMBERSHIP_PAUSED]: 'Membership paused',
  [GroupMetricEventType.PAID_MEMBERSHIP_RESTARTED]: 'Membership started',
  [GroupMetricEventType.PAID_MEMBERSHIP_STARTED]: 'Membership started',
  [GroupMetricEventType.PAID_MEMBERSHIP_UNCANCELED_BY_USER]: 'Membership started',
}

export const GroupMetricEventTypeAsString = (type = '') => titles[type] ?? ''
