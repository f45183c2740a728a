import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {
  selectActiveUserIsAdminInActiveCommunity,
  selectActiveUserIsAmbassadorInActiveCommunity,
} from '@/model/members/memberSelectors'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Who asks the active group for something, for those who decide on it. */
export const useRequestListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  // On a new phone the members come first, and tell only then who leads.
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const isRep = useSelector(selectActiveUserIsAmbassadorInActiveCommunity)
  useEffect(() => {
    if (communityId && isAdmin)
      dispatch(PaymentsFirebase.MembershipPlanRequestsListener(communityId))
  }, [communityId, dispatch, isAdmin])
  useEffect(() => {
    if (communityId && (isAdmin || isRep))
      dispatch(CommunityFirebase.ProspectsListener(communityId))
  }, [communityId, dispatch, isAdmin, isRep])
}
