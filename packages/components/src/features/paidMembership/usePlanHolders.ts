import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {
  selectActiveCommunityId,
  selectCommunityMembersMaxUpdateTimestamp,
} from '../groups/communitiesSelectors'
import {MembersFirebase} from '../members/MembersFirebase'
import {usePlanListeners} from '../payments/plans/usePlanListeners'
import {selectAreActiveGroupSubscriptionsKnown} from '../payments/stripeSelectors'
import {useAppDispatch} from '../store/useAppDispatch'

/** Follows who is on which plan of the active group, and answers whether everybody is known. */
export const usePlanHolders = () => {
  const dispatch = useAppDispatch()
  const communityId = useSelector(selectActiveCommunityId)
  usePlanListeners(communityId)
  useEffect(() => {
    if (communityId) void dispatch(MembersFirebase.AttachCommunityMembersListeners(communityId))
  }, [communityId, dispatch])
  const areMembersKnown = communityId in useSelector(selectCommunityMembersMaxUpdateTimestamp)
  return useSelector(selectAreActiveGroupSubscriptionsKnown) && areMembersKnown
}
