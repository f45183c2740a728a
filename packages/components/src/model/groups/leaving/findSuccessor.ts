import {closedOut} from '../../payments/membershipRecords.ts'
import type {CommunityMemberRecord} from '../communityRecords'

type Member = Pick<
  CommunityMemberRecord,
  'ambassadorStatus' | 'hidden' | 'isLead' | 'joinTimestamp' | 'timestampFirstJoined'
>

type MembershipStatuses = Readonly<Record<string, {status?: string} | null | undefined>>

const rank = ({ambassadorStatus, hidden}: Member, status?: string) => {
  if (hidden) return 3
  return closedOut.includes(status) ? 2 : Number(ambassadorStatus !== 'active')
}

const joined = ({joinTimestamp = 0, timestampFirstJoined = joinTimestamp}: Member) =>
  timestampFirstJoined

/**
 * Who leads a group once its only admin has left: of those who represent it, then of all members, the
 * first one. Nobody while another admin stays. Where dues are required, `standings` tells who has not
 * paid them: those come later.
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
