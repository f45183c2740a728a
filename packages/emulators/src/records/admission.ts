import {closedOut} from '../../../components/src/model/payments/membershipRecords.ts'
import {readWaivers} from '../content/waivers.ts'
import type {Database} from '../database/Database.ts'
import {isExempt} from '../payments/exemptions.ts'
import {findTrialEnd} from '../payments/freeTrial.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import type {MembershipStatus} from '../payments/paymentRecords.ts'
import type {Person} from '../signIn/Accounts.ts'
import {findMember, isLeader, isRep} from './membership.ts'

/** Whoever doesn't pay in a group that asks for it: no more, or not yet, and without a trial. */
export function isUnpaid(database: Database, groupId: string, userId: string) {
  const {active, membershipPlans, membershipType} = readPaymentSettings(database, groupId)
  if (!active || membershipType !== 'required' || !membershipPlans) return false
  if (isExempt(database, groupId, userId)) return false
  const path = `stripe/subscriptions/membershipStatus/${groupId}/${userId}`
  const {status = 'none'} = database.read<MembershipStatus>(path) ?? {}
  if (status === 'none') return findTrialEnd(database, groupId, userId) <= Date.now()
  return closedOut.includes(status)
}

/** The waivers of which somebody has not signed the latest text. */
export const listUnsigned = (database: Database, groupId: string, userId: string) => {
  // By group: another one may have a waiver of the same id.
  const signed = `eSignatureSummaries/byGroup/${groupId}`
  return Object.entries(readWaivers(database, groupId)).flatMap(([id, waiver]) => {
    const known = database.read<{version?: number}>(`${signed}/${id}/${userId}`)?.version ?? 0
    return (waiver.version ?? 0) > known ? {isNew: known === 0, waiver} : []
  })
}

/** Who was a member before goes on without a pause; a newcomer finds the waiver at the door. */
const hasToSign = (database: Database, groupId: string, userId: string) => {
  const joinedAt = findMember(database, groupId, userId)?.joinTimestamp ?? 0
  return listUnsigned(database, groupId, userId).some(
    ({isNew, waiver}) => isNew && joinedAt > (waiver.timestampCreated ?? 0),
  )
}

/**
 * Whether somebody may use what a group has for its members. Belonging to it is not enough: it may ask
 * for a membership that is paid, and for a signature. What is their own, paying and leaving stay open.
 */
export const isAdmitted = (database: Database, groupId: string, userId: string) =>
  findMember(database, groupId, userId) !== null &&
  !isUnpaid(database, groupId, userId) &&
  !hasToSign(database, groupId, userId)

/** Whoever leads a group lets people in, and so does whoever represents it, as long as it is open to them. */
export const isGreeter = (database: Database, groupId: string, person: Person | null) =>
  isLeader(database, groupId, person) ||
  (person !== null &&
    isRep(database, groupId, person.userId) &&
    isAdmitted(database, groupId, person.userId))

/** Everybody who can open the group: whoever has to pay first would find the door closed. */
export const listAdmitted = (database: Database, groupId: string) =>
  Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {}).filter(userId =>
    isAdmitted(database, groupId, userId),
  )
