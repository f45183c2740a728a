import type {CommunityMemberRecord, CommunityMembers} from '@/model/groups/communityRecords'

export type LeaderboardMode = 'all' | 'month'

/** Whoever holds an event is there as well; a month counts check-ins alone. */
export const scoreOf = ({metrics = {}}: CommunityMemberRecord, mode: LeaderboardMode) =>
  mode === 'month'
    ? (metrics.currentMonthEventAttendanceCount ?? 0)
    : (metrics.allTimeEventAttendanceCount ?? 0) + (metrics.allTimeHostCount ?? 0)

/** Those who came at all, the most faithful first. */
export const rankMembers = (members: CommunityMembers, mode: LeaderboardMode) =>
  Object.entries(members)
    .map(([userId, member]) => ({...member, id: userId, score: scoreOf(member, mode)}))
    .filter(({score}) => score > 0)
    .sort((one, other) => other.score - one.score)
