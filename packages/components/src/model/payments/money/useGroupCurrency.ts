import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'

/**
 * What a group charges its members in. It is chosen once, so whichever record tells of it first is
 * right; '' where none is chosen, undefined until that is known.
 */
export const useGroupCurrency = (communityId: string): string | undefined => {
  const {data: state} = useCommunityStateQuery({communityId})
  const profile = useCommunityProfile(communityId)
  const currency = state?.payments?.presentmentCurrency || profile?.presentmentCurrency
  return currency || (profile ? '' : undefined)
}
