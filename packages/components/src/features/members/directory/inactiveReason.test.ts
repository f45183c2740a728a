import type {MembershipStatusRecord} from '@/model/payments/membershipRecords'
import {startTranslations} from '@/translations/startTranslations'
import {findInactiveReason} from './inactiveReason'

startTranslations()

const daysAgo = (days: number) => Date.now() - days * 24 * 60 * 60 * 1000 - 1000

it.each<[string, number | undefined, MembershipStatusRecord | undefined, string]>([
  ['came 30 days ago', 30, undefined, ''],
  ['came 31 days ago', 31, undefined, 'Inactive for over 30 days'],
  ['never came', undefined, undefined, 'Inactive for over 30 days'],
  ['pays, and stays away', 40, {status: 'active'}, 'Inactive for over 30 days'],
  ['has a free plan', 1, {priceId: 'free', status: 'active'}, 'No active membership'],
  ['let the trial end', 1, {status: 'trial_expired'}, 'Free trial expired'],
])('who %s is hidden because of "%s"', (_, days, status, reason) => {
  const member = days === undefined ? {} : {joinTimestamp: 1, lastActiveTimestamp: daysAgo(days)}
  expect(findInactiveReason('run', member, status)).toBe(reason)
})
