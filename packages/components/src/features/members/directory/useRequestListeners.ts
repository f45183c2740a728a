import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {
  selectActiveCommunityMembershipPlanRequestUserIds,
  selectActiveCommunityProspectsUserIds,
  selectActiveUserIsAdminInActiveCommunity,
  selectActiveUserIsAmbassadorInActiveCommunity,
} from '@/model/members/memberSelectors'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/**
 * Subscribes admins and reps to the active group's pending join and membership plan requests. Former ones still
 * have requests on their device: the database refuses them the listeners, which then remove these.
 */
export const useRequestListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  // False until the members have loaded.
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const isRep = useSelector(selectActiveUserIsAmbassadorInActiveCommunity)
  const hasPlanRequests = useSelector(selectActiveCommunityMembershipPlanRequestUserIds).length > 0
  const hasProspects = useSelector(selectActiveCommunityProspectsUserIds).length > 0
  useEffect(() => {
    if (communityId && (isAdmin || hasPlanRequests))
      dispatch(PaymentsFirebase.MembershipPlanRequestsListener(communityId))
  }, [communityId, dispatch, hasPlanRequests, isAdmin])
  useEffect(() => {
    if (communityId && (isAdmin || isRep || hasProspects))
      dispatch(CommunityFirebase.ProspectsListener(communityId))
  }, [communityId, dispatch, hasProspects, isAdmin, isRep])
}
