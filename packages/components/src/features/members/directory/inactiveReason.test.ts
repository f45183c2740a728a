import type {MembershipStatusRecord} from '@/model/payments/membershipRecords'
import {startTranslations} from '@/translations/startTranslations'
import {findInactiveReason} from './inactiveReason'

startTranslations()

const daysAgo = (days: number) => Date.now() - days * 24 * 60 * 60 * 1000 - 1000

it.each<[string, number | undefined, MembershipStatusRecord | undefined, string]>([
  ['was active 30 days ago', 30, undefined, ''],
  ['was active 31 days ago', 31, undefined, 'Inactive for over 30 days'],
  ['was never active', undefined, undefined, 'Inactive for over 30 days'],
  ['pays but is inactive', 40, {status: 'active'}, 'Inactive for over 30 days'],
  ['has a free plan', 1, {priceId: 'free', status: 'active'}, 'No active membership'],
  ['has an expired trial', 1, {status: 'trial_expired'}, 'Free trial expired'],
])('a member who %s gets the reason "%s"', (_, days, status, reason) => {
  const member = days === undefined ? {} : {joinTimestamp: 1, lastActiveTimestamp: daysAgo(days)}
  expect(findInactiveReason('run', member, status)).toBe(reason)
})
