import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {MembersFirebase} from './MembersFirebase'

/** Keeps a group's members on the device up to date. */
export const useMembersListener = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (communityId) void dispatch(MembersFirebase.AttachCommunityMembersListeners(communityId))
  }, [communityId, dispatch])
}

/** By id, including hidden ones. It grows while they arrive. */
export const useGroupMembers = (communityId: string) => {
  useMembersListener(communityId)
  return useSelector((state: Pick<CommunitiesRootState, 'communities'>) =>
    selectCommunityMembersForCommunityId(state, communityId),
  )
}
