import {useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'

/** All that the signed-in person may do in the group of the screen. @public */
export const useRolePermissions = () => {
  const {communityId} = useContext(CommunityContext)
  return useCommunityStateQuery({communityId}).data?.rolePermissions ?? null
}
