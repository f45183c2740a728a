import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useCommunityStateQuery} from '../../data/useCommunityStateQuery'
import {useMinCodeVersion} from '../../data/useMinCodeVersion'
import {CommunityFirebase} from '../../groups/CommunityFirebase'
import {PaymentsFirebase} from '../../payments/PaymentsFirebase'
import {useAppDispatch} from '../../store/useAppDispatch'
import {
  selectActiveUserIsAdminInActiveCommunity,
  selectActiveUserIsAmbassadorInActiveCommunity,
} from '../memberSelectors'
import {MembersFirebase} from '../MembersFirebase'
import {useMembersListener} from '../useGroupMembers'

/** Keeps the directory up to date, with what the person's place in the group lets them see. */
export const useDirectoryListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  const checkVersion = useMinCodeVersion()
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const isRep = useSelector(selectActiveUserIsAmbassadorInActiveCommunity)
  const {data: state} = useCommunityStateQuery({communityId})

  useMembersListener(communityId)
  useEffect(() => {
    // On a new phone the members come first, and tell only then who leads.
    if (!communityId || !isAdmin) return
    void dispatch(MembersFirebase.AttachCommunityHiddenMembersListener(communityId))
    dispatch(PaymentsFirebase.MembershipPlanRequestsListener(communityId))
  }, [communityId, dispatch, isAdmin])
  useEffect(() => {
    if (communityId && (isAdmin || isRep))
      dispatch(CommunityFirebase.ProspectsListener(communityId))
  }, [communityId, dispatch, isAdmin, isRep])
  useEffect(() => void checkVersion(state?.minCodeVersions?.membersTab), [checkVersion, state])
}
