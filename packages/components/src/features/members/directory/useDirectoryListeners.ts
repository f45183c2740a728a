import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useGroupVersionCheck} from '@/model/groups/useGroupVersionCheck'
import {selectActiveUserIsAdminInActiveCommunity} from '@/model/members/memberSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useMembersListener} from '@/model/members/useGroupMembers'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useRequestListeners} from './useRequestListeners'

/** Keeps the directory up to date, with what the person's place in the group lets them see. */
export const useDirectoryListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)

  useMembersListener(communityId)
  useRequestListeners(communityId)
  useGroupVersionCheck('membersTab', useCommunityStateQuery({communityId}).data)
  useEffect(() => {
    // On a new phone the members come first, and tell only then who leads.
    if (!communityId || !isAdmin) return
    void dispatch(MembersFirebase.AttachCommunityHiddenMembersListener(communityId))
  }, [communityId, dispatch, isAdmin])
}
