import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useCommunityStateQuery} from '../../../model/data/useCommunityStateQuery'
import {useMinCodeVersion} from '../../../model/device/useMinCodeVersion'
import {CommunityFirebase} from '../../../model/groups/CommunityFirebase'
import {PaymentsFirebase} from '../../../model/payments/PaymentsFirebase'
import {useAppDispatch} from '../../../model/store/useAppDispatch'
import {
  selectActiveUserIsAdminInActiveCommunity,
  selectActiveUserIsAmbassadorInActiveCommunity,
} from '../../../model/members/memberSelectors'
import {MembersFirebase} from '../../../model/members/MembersFirebase'
import {useMembersListener} from '../../../model/members/useGroupMembers'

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
