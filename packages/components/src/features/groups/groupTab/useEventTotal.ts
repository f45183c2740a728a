import {useSelector} from 'react-redux'
import {selectActiveCommunityMember} from '../../members/memberSelectors'

/** How many of the group's events the person has come to or held. */
export const useEventTotal = () => {
  const metrics = useSelector(selectActiveCommunityMember)?.metrics
  return (metrics?.allTimeHostCount ?? 0) + (metrics?.allTimeEventAttendanceCount ?? 0)
}
