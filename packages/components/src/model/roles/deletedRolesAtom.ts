import {atom, getDefaultStore} from 'jotai'

/** Roles that the back end has reported as deleted since app start. */
export const deletedRolesAtom = atom<ReadonlySet<string>>(new Set<string>())

/** Stores the deleted roles that an error's details contain. */
export const storeDeletedRoles = (details: unknown) => {
  const {reason, roleIds}: {reason?: unknown; roleIds?: unknown} = Object(details)
  if (reason !== 'role-gone' || !Array.isArray(roleIds)) return
  getDefaultStore().set(deletedRolesAtom, known => new Set([...known, ...roleIds.map(String)]))
}
