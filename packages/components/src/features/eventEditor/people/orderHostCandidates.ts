import type {CommunityMembers} from '@/model/groups/communityRecords'

/**
 * Leaders and members with a title first, then by name. The comparison is case-sensitive: capitals come
 * first.
 */
export const orderHostCandidates = (members: CommunityMembers) => {
  const isLeading = (userId: string) => Boolean(members[userId]?.isLead || members[userId]?.title)
  const nameOf = (userId: string) => members[userId]?.fullName ?? ''
  return Object.keys(members).sort(
    (one, other) =>
      Number(isLeading(other)) - Number(isLeading(one)) ||
      Number(nameOf(one) > nameOf(other)) - Number(nameOf(one) < nameOf(other)),
  )
}
