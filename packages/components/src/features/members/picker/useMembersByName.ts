import {useMemo} from 'react'
import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {useSurroundingGroupId} from '@/model/groups/useSurroundingGroupId'
import {SortByFullName} from '@/model/members/memberOrder'

const noMembers: ReadonlySet<string> = new Set()

/** Sorts members of the surrounding group by name. */
export const useMembersByName = (userIds = noMembers) => {
  const communityId = useSurroundingGroupId()
  const members = useSelector((state: CommunitiesRootState) =>
    selectCommunityMembersForCommunityId(state, communityId),
  )
  return useMemo(
    () => [...userIds].sort((a, b) => SortByFullName(members[a], members[b])),
    [members, userIds],
  )
}
