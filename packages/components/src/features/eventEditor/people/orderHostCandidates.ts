import type {CommunityMembers} from '@/model/groups/communityRecords'

/**
 * Leaders and those with a title come first. Among them, and among the others, names stand as they are
 * written: capitals before small letters.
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
