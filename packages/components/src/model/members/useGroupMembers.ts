import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {MembersFirebase} from './MembersFirebase'

/** Keeps a group's members in the store up to date. */
export const useMembersListener = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (communityId) void dispatch(MembersFirebase.AttachCommunityMembersListeners(communityId))
  }, [communityId, dispatch])
}

/** All members by id, including hidden ones. Grows while they are loading. */
export const useGroupMembers = (communityId: string) => {
  useMembersListener(communityId)
  return useSelector((state: Pick<CommunitiesRootState, 'communities'>) =>
    selectCommunityMembersForCommunityId(state, communityId),
  )
}
