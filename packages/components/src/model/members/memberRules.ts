import type {CommunityMembers, CommunityProspectRecord} from '@/model/groups/communityRecords'

const noMembers: CommunityMembers = Object.freeze({})

/** Leaves out members who are hidden as inactive, except for the user. */
export const filterToActiveMembers = (
  members: CommunityMembers = noMembers,
  activeUserId: string,
): CommunityMembers => {
  const hiddenIds = Object.keys(members).filter(
    userId => members[userId]?.hidden && userId !== activeUserId,
  )
  if (!hiddenIds.length) return members
  const visible = {...members}
  for (const userId of hiddenIds) delete visible[userId]
  return visible
}

export const filterToHiddenMembers = (
  members: CommunityMembers = noMembers,
  isAdmin: boolean,
): CommunityMembers => {
  const hidden = isAdmin ? Object.entries(members).filter(([, {hidden}]) => hidden) : []
  return hidden.length ? Object.fromEntries(hidden) : noMembers
}

export const isCommunityAdmin = (
  members: CommunityMembers,
  activeUserId: string,
  isZorviAdmin: boolean,
) => isZorviAdmin || Boolean(members[activeUserId]?.isLead)

/** Sorts pending requests first, then by creation time, newest first. */
export const sortProspects = (prospects: CommunityProspectRecord[]) => {
  const isClosed = ({status}: CommunityProspectRecord) => Number(status !== 'pending')
  return [...prospects]
    .sort(({creationTimestamp: one = 0}, {creationTimestamp: other = 0}) => one - other)
    .reverse()
    .sort((one, other) => isClosed(one) - isClosed(other))
}

/** Midnight seven days ago. Members who joined after this count as new. */
export const getStartOfRecentWeek = (now = new Date()) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() - 7).getTime()
