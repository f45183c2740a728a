import type {CommunityMemberRecord, CommunityMembers} from '@/model/groups/communityRecords'

export type LeaderboardMode = 'all' | 'month'

/** All time, a hosted event counts as attended too; a month counts only check-ins. */
export const getScore = ({metrics = {}}: CommunityMemberRecord, mode: LeaderboardMode) =>
  mode === 'month'
    ? (metrics.currentMonthEventAttendanceCount ?? 0)
    : (metrics.allTimeEventAttendanceCount ?? 0) + (metrics.allTimeHostCount ?? 0)

/** Members with at least one event, highest score first. */
export const rankMembers = (members: CommunityMembers, mode: LeaderboardMode) =>
  Object.entries(members)
    .map(([userId, member]) => ({...member, id: userId, score: getScore(member, mode)}))
    .filter(({score}) => score > 0)
    .sort((a, b) => b.score - a.score)
