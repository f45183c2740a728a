import {useMemo} from 'react'
import type {CommunityState} from '@/model/groups/useCommunityStateQuery'
import type {RoleRecord} from '@/model/roles/roleRecords'
import type {EventRecord} from './eventRecords'

/** The roles to which an event is restricted, as far as the user can see them; null if it is open to all. */
export const useVisibleRolesAttachedToEvent = ({
  communityState,
  event,
}: {
  communityState: CommunityState | null | undefined
  event: EventRecord | null | undefined
}): RoleRecord[] | null => {
  const roleIds = event?.roleIds
  const roles = communityState?.communityRoles
  return useMemo(() => {
    if (!roleIds) return null
    return Object.keys(roleIds).flatMap(
      roleId => (roleIds[roleId] && roles?.find(({id}) => id === roleId)) || [],
    )
  }, [roleIds, roles])
}
