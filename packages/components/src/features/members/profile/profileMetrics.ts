import type {MemberMetrics} from '@/model/groups/communityRecords'

type MetricsViewer = {
  /** Admins also see counts of 0. */
  adminPermission: boolean
  hasCheckInPermission: boolean
  /** The invite count is behind an experiment. */
  hasInviteCounts: boolean
}

/** The counts that the viewer may see. Hosted events count as attended too. */
export const findShownMetrics = (
  {
    allTimeEventAttendanceCount = 0,
    allTimeHostCount = 0,
    allTimeInviteCount = 0,
  }: MemberMetrics = {},
  {adminPermission, hasCheckInPermission, hasInviteCounts}: MetricsViewer,
) => {
  const metrics = [
    {count: allTimeInviteCount, id: 'invites', isAllowed: hasInviteCounts},
    {count: allTimeHostCount, id: 'hosted', isAllowed: hasCheckInPermission},
    {
      count: allTimeHostCount + allTimeEventAttendanceCount,
      id: 'attended',
      isAllowed: hasCheckInPermission,
    },
  ] as const
  return metrics.filter(({count, isAllowed}) => isAllowed && (count !== 0 || adminPermission))
}
