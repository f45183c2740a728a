import {formatDay} from '@/model/payments/dayTexts'
import type {MembershipStatusRecord} from '@/model/payments/membershipRecords'
import {toClockTime} from '@/model/time/dates'
import {isJapanese} from '@/translations/isJapanese'
import {t} from '@/translations/translate'
import {NewPalette} from '@/ui/look/palette'

const shortDate = (timestamp = 0) => {
  if (isJapanese()) return formatDay(timestamp)
  const {day, month, year} = toClockTime(timestamp)
  return `${month}/${day}/${String(year).slice(-2)}`
}

/** A member's subscription status, if it is worth showing. */
export const getPaidStatusLine = ({
  currentPeriodEndTimestamp: end,
  currentPeriodStartTimestamp: start,
  status,
}: MembershipStatusRecord) => {
  const {error, grey} = NewPalette
  switch (status) {
    case 'canceled_unpaid':
      return {color: error.base, text: t('members:membershipEnded', {date: shortDate(end)})}
    case 'canceled_user':
      return {color: grey[500], text: t('members:membershipEnding', {date: shortDate(end)})}
    case 'past_due':
    case 'past_due_unpaid':
      return {color: error.base, text: t('members:missedPayment', {date: shortDate(start)})}
    case 'trial_expired':
      return {color: error.base, text: t('members:freeTrialEnded', {date: shortDate(end)})}
    case 'trialing':
      return {color: grey[500], text: t('members:freeTrialEnding', {date: shortDate(end)})}
    default:
      return null
  }
}
