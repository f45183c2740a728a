import {isEqual} from 'es-toolkit/predicate/isEqual'
import {useContext, useEffect, useState} from 'react'
import {
  chooseUsers,
  MemberAndRolePickerContext,
} from '@/features/members/picker/MemberAndRolePickerContext'
import {useRoleDetailsQuery} from '@/model/roles/roleQueries'

const noMembers: ReadonlySet<string> = new Set()

/** The members with the role, fetched since the form opened, and the unsaved changes to them. */
export const useRoleHolderChanges = (communityId: string, roleId: string) => {
  const {data, isError, isFetchedAfterMount} = useRoleDetailsQuery({communityId, roleId})
  const [{userIds}, setPickerState] = useContext(MemberAndRolePickerContext)
  const [initialHolders, setInitialHolders] = useState(roleId ? null : noMembers)
  const current = isFetchedAfterMount && !isError ? data?.memberUserIds : undefined
  const isReady = initialHolders === null && current !== undefined
  useEffect(() => {
    if (!isReady) return
    // oxlint-disable-next-line react/set-state-in-effect -- initializes the member picker's context
    setInitialHolders(new Set(current))
    setPickerState(chooseUsers('roleMember', current))
  }, [current, isReady, setPickerState])
  const holders = userIds.roleMember ?? noMembers
  return {
    hasFailed: initialHolders === null && isError,
    holders,
    isLoaded: initialHolders !== null,
    markSaved: () => setInitialHolders(holders),
    /** Undefined without changes. */
    changes:
      initialHolders === null || isEqual(initialHolders, holders)
        ? undefined
        : {asRead: [...initialHolders], userIds: [...holders]},
  }
}
