import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'

/**
 * The currency in which a group charges its members: '' if none is chosen, undefined until loaded.
 * It never changes once chosen, so the first loaded record that contains it is used.
 */
export const useGroupCurrency = (communityId: string): string | undefined => {
  const {data: state} = useCommunityStateQuery({communityId})
  const profile = useCommunityProfile(communityId)
  const currency = state?.payments?.presentmentCurrency || profile?.presentmentCurrency
  return currency || (profile ? '' : undefined)
}
