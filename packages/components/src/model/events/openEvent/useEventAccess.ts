import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'

/**
 * The user's groups and roles that give access to a group's events. Excludes that group while the user owes
 * it money.
 */
export const useEventAccess = (communityId: string) => {
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const {data} = useCommunityStateQuery({communityId})
  return data?.isUnpaid
    ? {communityIds: communityIds.filter(id => id !== communityId), roleIds: new Set<string>()}
    : {communityIds, roleIds: new Set(data?.userRoleIds)}
}
