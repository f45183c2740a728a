/** What an admin ticked and unticked since the last save, by role id. */
export type RoleTicks = Readonly<Record<string, boolean>>

export const applyTicks = (heldIds: readonly string[], ticks: RoleTicks) => {
  const kept = heldIds.filter(roleId => ticks[roleId] !== false)
  return [...kept, ...Object.keys(ticks).filter(id => ticks[id] && !heldIds.includes(id))]
}

/** Of the offered roles alone: one that isn't known here yet can't have been unticked. */
export const readTicks = (
  chosenIds: readonly string[],
  {heldIds, offeredIds}: {heldIds: readonly string[]; offeredIds: readonly string[]},
): RoleTicks =>
  Object.fromEntries(
    offeredIds
      .filter(roleId => chosenIds.includes(roleId) !== heldIds.includes(roleId))
      .map(roleId => [roleId, chosenIds.includes(roleId)]),
  )

/** Only what is sent: empty lists are left out. */
export const findRoleChanges = (heldIds: readonly string[], ticks: RoleTicks) => {
  const addedRoleIds = Object.keys(ticks).filter(id => ticks[id] && !heldIds.includes(id))
  const removedRoleIds = heldIds.filter(id => ticks[id] === false)
  return {
    ...(addedRoleIds.length > 0 && {addedRoleIds}),
    ...(removedRoleIds.length > 0 && {removedRoleIds}),
  }
}
