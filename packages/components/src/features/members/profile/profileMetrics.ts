import type {MemberMetrics} from '@/model/groups/communityRecords'

type MetricsViewer = {
  /** Admins also see counts of nothing. */
  adminPermission: boolean
  hasCheckInPermission: boolean
  /** The count of invitations is being tried out. */
  hasInviteCounts: boolean
}

/** Which of a member's counts somebody sees. Hosting an event is attending it as well. */
export const findShownMetrics = (
  {
    allTimeEventAttendanceCount = 0,
    allTimeHostCount = 0,
    allTimeInviteCount = 0,
  }: MemberMetrics = {},
  {adminPermission, hasCheckInPermission, hasInviteCounts}: MetricsViewer,
) => {
  const metrics = [
    {count: allTimeInviteCount, id: 'invites', isOpen: hasInviteCounts},
    {count: allTimeHostCount, id: 'hosted', isOpen: hasCheckInPermission},
    {
      count: allTimeHostCount + allTimeEventAttendanceCount,
      id: 'attended',
      isOpen: hasCheckInPermission,
    },
  ] as const
  return metrics.filter(({count, isOpen}) => isOpen && (count !== 0 || adminPermission))
}
