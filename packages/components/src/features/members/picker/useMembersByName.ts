import {useMemo} from 'react'
import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {SortByFullName} from '@/model/members/memberOrder'

const nobody: ReadonlySet<string> = new Set()

/** Some of the active group's members, ordered by name. */
export const useMembersByName = (userIds = nobody) => {
  const members = useSelector((state: CommunitiesRootState) =>
    selectCommunityMembersForCommunityId(state, selectActiveCommunityId(state)),
  )
  return useMemo(
    () => [...userIds].sort((one, other) => SortByFullName(members[one], members[other])),
    [members, userIds],
  )
}
