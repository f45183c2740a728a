import {useSelector} from 'react-redux'
import {
  selectActiveCommunityId,
  selectCommunityMembersMaxUpdateTimestamp,
} from '@/model/groups/communitiesSelectors'
import {useMembersListener} from '@/model/members/useGroupMembers'
import {selectAreActiveGroupSubscriptionsKnown} from '../stripeSelectors'
import {usePlanListeners} from './usePlanListeners'

/** Follows who is on which plan of the active group, and answers whether everybody is known. */
export const usePlanHolders = () => {
  const communityId = useSelector(selectActiveCommunityId)
  usePlanListeners(communityId)
  useMembersListener(communityId)
  const areMembersKnown = communityId in useSelector(selectCommunityMembersMaxUpdateTimestamp)
  return useSelector(selectAreActiveGroupSubscriptionsKnown) && areMembersKnown
}
