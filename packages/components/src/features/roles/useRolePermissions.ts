import {useContext} from 'react'
import {useCommunityStateQuery} from '../../model/data/calls/useCommunityStateQuery'
import {CommunityContext} from '../../model/groups/CommunityContext'

/** All that the signed-in person may do in the group of the screen. */
export const useRolePermissions = () => {
  const {communityId} = useContext(CommunityContext)
  return useCommunityStateQuery({communityId}).data?.rolePermissions ?? null
}
