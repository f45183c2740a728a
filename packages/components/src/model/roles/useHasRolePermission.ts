import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import type {RolePermissionKey} from './roleRecords'

/** Whether the user has a permission in a group. False until loaded. */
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
