import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {SortMembershipTiers} from '@/model/payments/plans/SortMembershipTiers'

/** The id of the badge that stands for a group's paid membership; '' where no plan has one. */
export const usePrimaryMembershipBadge = (communityId: string) =>
  useSelector((state: CommunitiesRootState) => {
    const plans = selectAllCommunityProfiles(state)[communityId]?.membershipPlans ?? {}
    return SortMembershipTiers(Object.values(plans)).find(({badgeId}) => badgeId)?.badgeId ?? ''
  })
