import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import type {RolePermissionKey} from './roleRecords'

/** Whether the signed-in person may do something in a group; not before the back end has said so. */
export const useHasRolePermission = ({
  communityId,
  permission,
}: {
  communityId: string
  permission: RolePermissionKey
}) => {
  const {data} = useCommunityStateQuery({communityId})
  const permissions = data?.rolePermissions
  return permissions?.admin === true || permissions?.[permission] === true
}
