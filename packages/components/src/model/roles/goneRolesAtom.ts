import {atom, getDefaultStore} from 'jotai'

/** Roles because of which the back end refused a choice in this run: another admin has deleted them. */
export const goneRolesAtom = atom<ReadonlySet<string>>(new Set<string>())

/** Notes the roles that a refusal names. */
export const noteGoneRoles = (details: unknown) => {
  const {reason, roleIds}: {reason?: unknown; roleIds?: unknown} = Object(details)
  if (reason !== 'role-gone' || !Array.isArray(roleIds)) return
  getDefaultStore().set(goneRolesAtom, known => new Set([...known, ...roleIds.map(String)]))
}
