import type {Database} from '../database/Database.ts'
import {findMember} from '../records/membership.ts'
import {readCustomer, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus} from './paymentRecords.ts'
import {addDays} from './periods.ts'

export type TrialOffer = {freeTrialDurationDays?: number; freeTrialEnd?: number}

/** What is left of the only trial that somebody gets in a group, also after leaving; null before it. */
function findPreviousTrialEnd(database: Database, groupId: string, userId: string) {
  const {currentPeriodEndTimestamp = 0, status = 'none'} =
    database.read<MembershipStatus>(`stripe/subscriptions/membershipStatus/${groupId}/${userId}`) ??
    {}
  if (status === 'none') return null
  return status === 'trialing' ? currentPeriodEndTimestamp : 0
}

const readTrialOverride = (database: Database, groupId: string, userId: string) =>
  readCustomer(database, userId).freeTrialOverrides?.[groupId] ?? {}

/** The day until which a leader lets somebody in for nothing; 0 without one. */
export const readTrialOverrideEnd = (database: Database, groupId: string, userId: string) =>
  readTrialOverride(database, groupId, userId).freeTrialEnd ?? 0

/**
 * When a free trial ends that begins with the group's offer. It runs from the day on which dues begin for
 * the person: they join, also for the second time, or the group is launched, or no role spares them any more.
 */
function findNewTrialEnd(
  database: Database,
  groupId: string,
  userId: string,
  {offer, since = 0}: {offer?: TrialOffer; since?: number},
) {
  const member = findMember(database, groupId, userId)
  const joined = member?.joinTimestamp ?? Date.now()
  const {freeTrialNumDays = 0} = readTrialOverride(database, groupId, userId)
  if (freeTrialNumDays) return addDays(member?.timestampFirstJoined ?? joined, freeTrialNumDays)
  if (offer?.freeTrialEnd) return offer.freeTrialEnd
  const days =
    offer?.freeTrialDurationDays || readPaymentSettings(database, groupId).freeTrialNumDays
  const launchedAt = database.read<number>(`communityProfiles/${groupId}/membershipLaunchedAt`) ?? 0
  return days ? addDays(Math.max(launchedAt, joined, since), days) : 0
}

/** When somebody's free trial ends; 0 without one. An admin's word counts before anything else. */
export function findTrialEnd(
  database: Database,
  groupId: string,
  userId: string,
  terms: {offer?: TrialOffer; since?: number} = {},
) {
  const freeTrialEnd = readTrialOverrideEnd(database, groupId, userId)
  if (freeTrialEnd > Date.now()) return freeTrialEnd
  return (
    findPreviousTrialEnd(database, groupId, userId) ??
    findNewTrialEnd(database, groupId, userId, terms)
  )
}
