import {useQueryClient} from '@tanstack/react-query'
import {useAtomValue} from 'jotai'
import {useEffect, useEffectEvent} from 'react'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {deletedRolesAtom} from '@/model/roles/deletedRolesAtom'

/**
 * After a save was refused for the sake of a deleted role, the choice goes on without it, and the roles
 * are read anew: the next try would be refused again.
 */
export const useRemoveDeletedRoles = (
  communityId: string,
  chosenIds: readonly string[],
  onChange: (roleIds: string[]) => void,
) => {
  const client = useQueryClient()
  const goneIds = useAtomValue(deletedRolesAtom)
  const leaveOut = useEffectEvent(() => {
    const rest = chosenIds.filter(id => !goneIds.has(id))
    if (rest.length === chosenIds.length) return
    onChange(rest)
    void client.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
  })
  useEffect(() => leaveOut(), [goneIds])
}
