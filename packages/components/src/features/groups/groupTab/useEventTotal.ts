import {useSelector} from 'react-redux'
import {selectActiveCommunityMember} from '@/model/members/memberSelectors'

/** How many of the group's events the person has come to or held; undefined until it is known. */
export const useEventTotal = () => {
  const member = useSelector(selectActiveCommunityMember)
  if (!member) return undefined
  const {allTimeEventAttendanceCount = 0, allTimeHostCount = 0} = member.metrics ?? {}
  return allTimeHostCount + allTimeEventAttendanceCount
}
