import {isEqual} from 'es-toolkit/predicate/isEqual'
import {useContext, useEffect, useState} from 'react'
import {
  chooseUsers,
  MemberAndRolePickerContext,
} from '@/features/members/picker/MemberAndRolePickerContext'
import {useRoleDetailsQuery} from '@/model/roles/roleQueries'

const nobody: ReadonlySet<string> = new Set()

/** Who holds the role, as fetched since the editor opened, and what is changed of it there. */
export const useRoleHolderChanges = (communityId: string, roleId: string) => {
  const {data, isError, isFetchedAfterMount} = useRoleDetailsQuery({communityId, roleId})
  const [{userIds}, setPickerState] = useContext(MemberAndRolePickerContext)
  const [before, setBefore] = useState(roleId ? null : nobody)
  const current = isFetchedAfterMount && !isError ? data?.memberUserIds : undefined
  const isReady = before === null && current !== undefined
  useEffect(() => {
    if (!isReady) return
    // oxlint-disable-next-line react/set-state-in-effect -- the picker around the editor starts with them
    setBefore(new Set(current))
    setPickerState(chooseUsers('roleMember', current))
  }, [current, isReady, setPickerState])
  const holders = userIds.roleMember ?? nobody
  return {
    hasFailed: before === null && isError,
    holders,
    isLoaded: before !== null,
    /** Undefined where nothing was changed. */
    changes:
      before === null || isEqual(before, holders)
        ? undefined
        : {asRead: [...before], userIds: [...holders]},
  }
}
