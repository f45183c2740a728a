/** Unsaved changes by role id: true adds the role, false removes it. */
export type RoleTicks = Readonly<Record<string, boolean>>

export const applyTicks = (heldIds: readonly string[], ticks: RoleTicks) => {
  const kept = heldIds.filter(roleId => ticks[roleId] !== false)
  return [...kept, ...Object.keys(ticks).filter(id => ticks[id] && !heldIds.includes(id))]
}

/**
 * Compares only the offered roles: a held role that the device hasn't loaded yet can't have been
 * unchecked.
 */
export const toRoleTicks = (
  chosenIds: readonly string[],
  {heldIds, offeredIds}: {heldIds: readonly string[]; offeredIds: readonly string[]},
): RoleTicks =>
  Object.fromEntries(
    offeredIds
      .filter(roleId => chosenIds.includes(roleId) !== heldIds.includes(roleId))
      .map(roleId => [roleId, chosenIds.includes(roleId)]),
  )

/** The payload's fields, without empty lists. */
export const findRoleChanges = (heldIds: readonly string[], ticks: RoleTicks) => {
  const addedRoleIds = Object.keys(ticks).filter(id => ticks[id] && !heldIds.includes(id))
  const removedRoleIds = heldIds.filter(id => ticks[id] === false)
  return {
    ...(addedRoleIds.length > 0 && {addedRoleIds}),
    ...(removedRoleIds.length > 0 && {removedRoleIds}),
  }
}
