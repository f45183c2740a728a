import {useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'

/** All permissions of the signed-in user in the surrounding group. @public */
export const useRolePermissions = () => {
  const {communityId} = useContext(CommunityContext)
  return useCommunityStateQuery({communityId}).data?.rolePermissions ?? null
}
