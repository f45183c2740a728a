import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {
  selectActiveUserIsAdminInActiveCommunity,
  selectActiveUserIsAmbassadorInActiveCommunity,
} from '@/model/members/memberSelectors'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Subscribes admins and reps to the active group's pending join and membership plan requests. */
export const useRequestListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  // False until the members have loaded.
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
