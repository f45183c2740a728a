import {useSelector} from 'react-redux'
import {selectActiveCommunityMember} from '@/model/members/memberSelectors'

/** How many of the group's events the user has attended or hosted. Undefined while loading. */
export const useEventTotal = () => {
  const member = useSelector(selectActiveCommunityMember)
  if (!member) return undefined
  const {allTimeEventAttendanceCount = 0, allTimeHostCount = 0} = member.metrics ?? {}
  return allTimeHostCount + allTimeEventAttendanceCount
}
