import type {Database} from '../database/Database.ts'
import {findMember} from '../records/membership.ts'
import {readCustomer, readPaymentSettings} from './paymentRecords.ts'
import type {MembershipStatus} from './paymentRecords.ts'
import {addDays} from './periods.ts'

export type TrialOffer = {freeTrialDurationDays?: number; freeTrialEnd?: number}

/**
 * The end of the user's current trial, 0 if it was used up, or null if they never had one. Each user gets one
 * trial per group, even after leaving.
 */
function findPreviousTrialEnd(database: Database, groupId: string, userId: string) {
  const {currentPeriodEndTimestamp = 0, status = 'none'} =
    database.read<MembershipStatus>(`stripe/subscriptions/membershipStatus/${groupId}/${userId}`) ??
    {}
  if (status === 'none') return null
  return status === 'trialing' ? currentPeriodEndTimestamp : 0
}

const readTrialOverride = (database: Database, groupId: string, userId: string) =>
  readCustomer(database, userId).freeTrialOverrides?.[groupId] ?? {}

/** The end of a free trial that a leader gave the user, or 0. */
export const readTrialOverrideEnd = (database: Database, groupId: string, userId: string) =>
  readTrialOverride(database, groupId, userId).freeTrialEnd ?? 0

/**
 * The end of a new free trial, or 0. It starts when the user has to pay for the first time: when they join or
 * rejoin, when the membership launches, or when their exemption ends.
 */
function findNewTrialEnd(
  database: Database,
  groupId: string,
  userId: string,
  {offer, since = 0}: {offer?: TrialOffer; since?: number},
) {
  const member = findMember(database, groupId, userId)
  const joinedAt = member?.joinTimestamp ?? Date.now()
  const {freeTrialNumDays = 0} = readTrialOverride(database, groupId, userId)
  if (freeTrialNumDays) return addDays(member?.timestampFirstJoined ?? joinedAt, freeTrialNumDays)
  if (offer?.freeTrialEnd) return offer.freeTrialEnd
  const days =
    offer?.freeTrialDurationDays || readPaymentSettings(database, groupId).freeTrialNumDays
  const launchedAt = database.read<number>(`communityProfiles/${groupId}/membershipLaunchedAt`) ?? 0
  return days ? addDays(Math.max(launchedAt, joinedAt, since), days) : 0
}

/** The end of a user's free trial, or 0. A trial set by an admin takes precedence. */
export function findTrialEnd(
  database: Database,
  groupId: string,
  userId: string,
  options: {offer?: TrialOffer; since?: number} = {},
) {
  const freeTrialEnd = readTrialOverrideEnd(database, groupId, userId)
  if (freeTrialEnd > Date.now()) return freeTrialEnd
  return (
    findPreviousTrialEnd(database, groupId, userId) ??
    findNewTrialEnd(database, groupId, userId, options)
  )
}
