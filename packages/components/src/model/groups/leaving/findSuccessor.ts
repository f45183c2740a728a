import {lapsedStatuses} from '../../payments/membershipRecords.ts'
import type {CommunityMemberRecord} from '../communityRecords'

type Member = Pick<
  CommunityMemberRecord,
  'ambassadorStatus' | 'hidden' | 'isLead' | 'joinTimestamp' | 'timestampFirstJoined'
>

type MembershipStatuses = Readonly<Record<string, {status?: string} | null | undefined>>

const rank = ({ambassadorStatus, hidden}: Member, status?: string) => {
  if (hidden) return 3
  return lapsedStatuses.includes(status) ? 2 : Number(ambassadorStatus !== 'active')
}

const joined = ({joinTimestamp = 0, timestampFirstJoined = joinTimestamp}: Member) =>
  timestampFirstJoined

/**
 * Finds the new admin when the only admin leaves a group; undefined if another admin stays. Members who
 * represent the group come first, then the others, by the time they first joined. Members who owe a required
 * membership fee come after them, and inactive members last.
 */
export const findSuccessor = (
  members: Readonly<Record<string, Member | null | undefined>>,
  leaverId: string,
  membershipStatuses: MembershipStatuses = {},
): string | undefined => {
  const others = Object.entries(members).flatMap(([userId, member]) =>
    member && userId !== leaverId ? [{member, userId}] : [],
  )
  if (!members[leaverId]?.isLead || others.some(({member}) => member.isLead)) return undefined
  return others.toSorted(
    (left, right) =>
      rank(left.member, membershipStatuses[left.userId]?.status) -
        rank(right.member, membershipStatuses[right.userId]?.status) ||
      joined(left.member) - joined(right.member),
  )[0]?.userId
}
