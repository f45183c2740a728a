import type {CommunityMembers} from '@/model/groups/communityRecords'
import {DAY} from '@/model/time/durations'
import {type CommunityBadges, CommunityBadgeType} from '../../badges/communityBadges'

/** Members who got a paid membership's badge in the last 14 days, the latest first. */
export const findRecentSupporters = (
  members: CommunityMembers,
  badges: CommunityBadges,
  now = Date.now(),
) =>
  Object.entries(members)
    .flatMap(([userId, member]) => {
      const grant = Object.entries(member.badges ?? {}).find(
        ([badgeId, {createdAt = 0}]) =>
          createdAt > now - 14 * DAY && badges[badgeId]?.type === CommunityBadgeType.MembershipTier,
      )
      return grant ? [{since: grant[1].createdAt ?? 0, userId}] : []
    })
    .sort((a, b) => b.since - a.since)
    .map(({userId}) => userId)
