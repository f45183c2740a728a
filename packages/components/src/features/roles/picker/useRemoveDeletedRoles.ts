import {useQueryClient} from '@tanstack/react-query'
import {useAtomValue} from 'jotai'
import {useEffect, useEffectEvent} from 'react'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {deletedRolesAtom} from '@/model/roles/deletedRolesAtom'

/**
 * Removes deleted roles from a selection and refreshes the cached roles. `deletedRolesAtom` is set
 * when the back end rejects a save because of them; without this, saving would fail again.
 */
export const useRemoveDeletedRoles = (
  communityId: string,
  chosenIds: readonly string[],
  onChange: (roleIds: string[]) => void,
) => {
  const client = useQueryClient()
  const deletedIds = useAtomValue(deletedRolesAtom)
  const removeDeleted = useEffectEvent(() => {
    const remainingIds = chosenIds.filter(id => !deletedIds.has(id))
    if (remainingIds.length === chosenIds.length) return
    onChange(remainingIds)
    void client.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
  })
  useEffect(() => removeDeleted(), [deletedIds])
}
