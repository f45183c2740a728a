import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {SortMembershipTiers} from '@/model/payments/plans/SortMembershipTiers'

/** The badge id of the group's first membership plan that has one; '' if none has. */
export const usePrimaryMembershipBadge = (communityId: string) =>
  useSelector((state: CommunitiesRootState) => {
    const plans = selectAllCommunityProfiles(state)[communityId]?.membershipPlans ?? {}
    return SortMembershipTiers(Object.values(plans)).find(({badgeId}) => badgeId)?.badgeId ?? ''
  })
