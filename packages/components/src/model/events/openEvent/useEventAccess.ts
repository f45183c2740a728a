import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'

/** The groups and roles for which the person sees the events of a group: none of one that they owe. */
export const useEventAccess = (communityId: string) => {
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const {data} = useCommunityStateQuery({communityId})
  return data?.isUnpaid
    ? {communityIds: communityIds.filter(id => id !== communityId), roleIds: new Set<string>()}
    : {communityIds, roleIds: new Set(data?.userRoleIds)}
}
