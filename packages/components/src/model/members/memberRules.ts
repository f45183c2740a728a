import type {CommunityMembers, CommunityProspectRecord} from '@/model/groups/communityRecords'

const nobody: CommunityMembers = Object.freeze({})

/** Whom a person sees in a group: all but the inactive members, and always oneself. */
export const filterToActiveMembers = (
  members: CommunityMembers = nobody,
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
  members: CommunityMembers = nobody,
  isAdmin: boolean,
): CommunityMembers => {
  const hidden = isAdmin ? Object.entries(members).filter(([, {hidden}]) => hidden) : []
  return hidden.length ? Object.fromEntries(hidden) : nobody
}

export const isCommunityAdmin = (
  members: CommunityMembers,
  activeUserId: string,
  isZorviAdmin: boolean,
) => isZorviAdmin || Boolean(members[activeUserId]?.isLead)

/** Open requests first, each part with the newest first. */
export const sortProspects = (prospects: CommunityProspectRecord[]) => {
  const isClosed = ({status}: CommunityProspectRecord) => Number(status !== 'pending')
  return [...prospects]
    .sort(({creationTimestamp: one = 0}, {creationTimestamp: other = 0}) => one - other)
    .reverse()
    .sort((one, other) => isClosed(one) - isClosed(other))
}

/** Midnight a week ago: who came after it is new. */
export const startOfRecentWeek = (now = new Date()) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() - 7).getTime()
