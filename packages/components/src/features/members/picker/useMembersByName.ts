import {useMemo} from 'react'
import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {SortByFullName} from '@/model/members/memberOrder'

const noMembers: ReadonlySet<string> = new Set()

/** Sorts members of the active group by name. */
export const useMembersByName = (userIds = noMembers) => {
  const members = useSelector((state: CommunitiesRootState) =>
    selectCommunityMembersForCommunityId(state, selectActiveCommunityId(state)),
  )
  return useMemo(
    () => [...userIds].sort((a, b) => SortByFullName(members[a], members[b])),
    [members, userIds],
  )
}
