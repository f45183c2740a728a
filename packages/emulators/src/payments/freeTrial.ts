import type {Database} from '../database/Database.ts'
import {findMember} from '../records/membership.ts'
import {readCustomer, readPaymentSettings} from './paymentRecords.ts'
import {addDays} from './periods.ts'

export type TrialOffer = {freeTrialDurationDays?: number; freeTrialEnd?: number}

/** When somebody's free trial ends; 0 without one. An admin's word counts before any offer. */
export function findTrialEnd(
  database: Database,
  groupId: string,
  userId: string,
  offer?: TrialOffer,
) {
  const now = Date.now()
  const member = findMember(database, groupId, userId)
  const joined = member?.timestampFirstJoined ?? member?.joinTimestamp ?? now
  const override = readCustomer(database, userId).freeTrialOverrides?.[groupId]
  if ((override?.freeTrialEnd ?? 0) > now) return override?.freeTrialEnd ?? 0
  if (override?.freeTrialNumDays) return addDays(joined, override.freeTrialNumDays)
  if (offer?.freeTrialEnd) return offer.freeTrialEnd
  const days =
    offer?.freeTrialDurationDays || readPaymentSettings(database, groupId).freeTrialNumDays
  const launchedAt = database.read<number>(`communityProfiles/${groupId}/membershipLaunchedAt`) ?? 0
  return days ? addDays(Math.max(launchedAt, joined), days) : 0
}
