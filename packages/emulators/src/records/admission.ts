import {lapsedStatuses} from '../../../components/src/model/payments/membershipRecords.ts'
import {readWaivers} from '../content/waivers.ts'
import type {Database} from '../database/Database.ts'
import {isExempt} from '../payments/exemptions.ts'
import {findTrialEnd} from '../payments/freeTrial.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import type {MembershipStatus} from '../payments/paymentRecords.ts'
import type {Person} from '../signIn/Accounts.ts'
import {findMember, isLeader, isRep} from './membership.ts'

/** Whether the group requires a membership, and the user has no active one, trial or exemption. */
export function isUnpaid(database: Database, groupId: string, userId: string) {
  const {active, membershipPlans, membershipType} = readPaymentSettings(database, groupId)
  if (!active || membershipType !== 'required' || !membershipPlans) return false
  if (isExempt(database, groupId, userId)) return false
  const path = `stripe/subscriptions/membershipStatus/${groupId}/${userId}`
  const {status = 'none'} = database.read<MembershipStatus>(path) ?? {}
  if (status === 'none') return findTrialEnd(database, groupId, userId) <= Date.now()
  return lapsedStatuses.includes(status)
}

/** Waivers whose current version the user hasn't signed. `isNew`: the user has signed no earlier version. */
export const listUnsignedWaivers = (database: Database, groupId: string, userId: string) => {
  // Signatures are stored by group, because waiver ids of different groups may be equal.
  const signed = `eSignatureSummaries/byGroup/${groupId}`
  return Object.entries(readWaivers(database, groupId)).flatMap(([id, waiver]) => {
    const signedVersion =
      database.read<{version?: number}>(`${signed}/${id}/${userId}`)?.version ?? 0
    return (waiver.version ?? 0) > signedVersion ? {isNew: signedVersion === 0, waiver} : []
  })
}

/** Only members who joined after the waiver was created need to sign before they get access. */
const mustSignWaiver = (database: Database, groupId: string, userId: string) => {
  const joinedAt = findMember(database, groupId, userId)?.joinTimestamp ?? 0
  return listUnsignedWaivers(database, groupId, userId).some(
    ({isNew, waiver}) => isNew && joinedAt > (waiver.timestampCreated ?? 0),
  )
}

/**
 * Whether a user has access to the group's content: they are a member, have paid if that is required,
 * and have signed the waiver. Members without access can still read their own data, pay and leave.
 */
export const isAdmitted = (database: Database, groupId: string, userId: string) =>
  findMember(database, groupId, userId) !== null &&
  !isUnpaid(database, groupId, userId) &&
  !mustSignWaiver(database, groupId, userId)

/** Leaders can approve join requests, and so can group reps with access to the group. */
export const canReviewJoinRequests = (database: Database, groupId: string, person: Person | null) =>
  isLeader(database, groupId, person) ||
  (person !== null &&
    isRep(database, groupId, person.userId) &&
    isAdmitted(database, groupId, person.userId))

/** Ids of all members with access to the group's content. */
export const listAdmitted = (database: Database, groupId: string) =>
  Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {}).filter(userId =>
    isAdmitted(database, groupId, userId),
  )
