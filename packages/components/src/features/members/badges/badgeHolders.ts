import type {CommunityMemberRecord, CommunityMembers} from '@/model/groups/communityRecords'
import {SortByFullName} from '@/model/members/memberOrder'
import {type CommunityBadgeRecord, CommunityBadgeType} from './communityBadges'

export const hasBadge = (
  {ambassadorStatus, badges, isLead}: CommunityMemberRecord,
  {id = '', type}: CommunityBadgeRecord,
) => {
  if (type === CommunityBadgeType.Admin) return isLead === true
  if (type === CommunityBadgeType.GroupRep) return ambassadorStatus === 'active'
  return badges?.[id] !== undefined
}

export const findMembersWithBadge = (members: CommunityMembers, badge: CommunityBadgeRecord) =>
  Object.entries(members)
    .filter(([, member]) => hasBadge(member, badge))
    .map(([userId, member]) => ({...member, id: userId}))
    .sort(SortByFullName)
