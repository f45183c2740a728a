import {useSelector} from 'react-redux'
import {
  selectActiveCommunityId,
  selectCommunityMembersMaxUpdateTimestamp,
} from '@/model/groups/communitiesSelectors'
import {useMembersListener} from '@/model/members/useGroupMembers'
import {selectAreActiveGroupSubscriptionsKnown} from '../stripeSelectors'
import {usePlanListeners} from './usePlanListeners'

/**
 * Listens to the plans of the active group's members, and returns whether all of them are loaded.
 */
export const usePlanHolders = () => {
  const communityId = useSelector(selectActiveCommunityId)
  usePlanListeners(communityId)
  useMembersListener(communityId)
  const areMembersKnown = communityId in useSelector(selectCommunityMembersMaxUpdateTimestamp)
  return useSelector(selectAreActiveGroupSubscriptionsKnown) && areMembersKnown
}
