import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useMinCodeVersion} from '../../../model/device/useMinCodeVersion'
import {useCommunityStateQuery} from '../../../model/groups/useCommunityStateQuery'
import {selectActiveUserIsAdminInActiveCommunity} from '../../../model/members/memberSelectors'
import {MembersFirebase} from '../../../model/members/MembersFirebase'
import {useMembersListener} from '../../../model/members/useGroupMembers'
import {useAppDispatch} from '../../../model/store/useAppDispatch'
import {useRequestListeners} from './useRequestListeners'

/** Keeps the directory up to date, with what the person's place in the group lets them see. */
export const useDirectoryListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  const checkVersion = useMinCodeVersion()
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const {data: state} = useCommunityStateQuery({communityId})

  useMembersListener(communityId)
  useRequestListeners(communityId)
  useEffect(() => {
    // On a new phone the members come first, and tell only then who leads.
    if (!communityId || !isAdmin) return
    void dispatch(MembersFirebase.AttachCommunityHiddenMembersListener(communityId))
  }, [communityId, dispatch, isAdmin])
  useEffect(() => void checkVersion(state?.minCodeVersions?.membersTab), [checkVersion, state])
}
