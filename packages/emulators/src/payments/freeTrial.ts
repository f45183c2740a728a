import type {Database} from '../database/Database.ts'
import {findMember} from '../records/membership.ts'
import {readCustomer, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus} from './paymentRecords.ts'
import {addDays} from './periods.ts'

export type TrialOffer = {freeTrialDurationDays?: number; freeTrialEnd?: number}

/** What is left of the only trial that somebody gets in a group, also after leaving; null before it. */
function findKnownTrialEnd(database: Database, groupId: string, userId: string) {
  const {currentPeriodEndTimestamp = 0, status = 'none'} =
    database.read<MembershipStatus>(`stripe/subscriptions/membershipStatus/${groupId}/${userId}`) ??
    {}
  if (status === 'none') return null
  return status === 'trialing' ? currentPeriodEndTimestamp : 0
}

/** When a free trial ends that begins with the group's offer. */
export function findNewTrialEnd(
  database: Database,
  groupId: string,
  userId: string,
  offer?: TrialOffer,
) {
  const member = findMember(database, groupId, userId)
  const joined = member?.timestampFirstJoined ?? member?.joinTimestamp ?? Date.now()
  const {freeTrialNumDays = 0} = readCustomer(database, userId).freeTrialOverrides?.[groupId] ?? {}
  if (freeTrialNumDays) return addDays(joined, freeTrialNumDays)
  if (offer?.freeTrialEnd) return offer.freeTrialEnd
  const days =
    offer?.freeTrialDurationDays || readPaymentSettings(database, groupId).freeTrialNumDays
  const launchedAt = database.read<number>(`communityProfiles/${groupId}/membershipLaunchedAt`) ?? 0
  return days ? addDays(Math.max(launchedAt, joined), days) : 0
}

/** When somebody's free trial ends; 0 without one. An admin's word counts before anything else. */
export function findTrialEnd(
  database: Database,
  groupId: string,
  userId: string,
  offer?: TrialOffer,
) {
  const {freeTrialEnd = 0} = readCustomer(database, userId).freeTrialOverrides?.[groupId] ?? {}
  if (freeTrialEnd > Date.now()) return freeTrialEnd
  return (
    findKnownTrialEnd(database, groupId, userId) ??
    findNewTrialEnd(database, groupId, userId, offer)
  )
}
