import type {CommunityMemberRecord} from '../communityRecords'

type Member = Pick<
  CommunityMemberRecord,
  'ambassadorStatus' | 'hidden' | 'isLead' | 'joinTimestamp' | 'timestampFirstJoined'
>

const rank = ({ambassadorStatus, hidden}: Member) =>
  hidden ? 2 : Number(ambassadorStatus !== 'active')

const joined = ({joinTimestamp = 0, timestampFirstJoined = joinTimestamp}: Member) =>
  timestampFirstJoined

/**
 * Who leads a group once its only admin has left: of those who represent it, then of all members, the
 * first one. Nobody while another admin stays.
 */
export const findSuccessor = (
  members: Readonly<Record<string, Member | null | undefined>>,
  leaverId: string,
): string | undefined => {
  const others = Object.entries(members).flatMap(([userId, member]) =>
    member && userId !== leaverId ? [{member, userId}] : [],
  )
  if (!members[leaverId]?.isLead || others.some(({member}) => member.isLead)) return undefined
  return others.toSorted(
    (left, right) =>
      rank(left.member) - rank(right.member) || joined(left.member) - joined(right.member),
  )[0]?.userId
}
