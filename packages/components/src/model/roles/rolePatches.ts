import type {CommunityState} from '@/model/groups/useCommunityStateQuery'
import type {RoleRecord} from './roleRecords'

type RoleFields = {
  color?: string
  description?: string
  /** From 0 to 1. */
  eventDiscount?: number
  icon?: string
  name?: string
  secret?: boolean
  userIds?: string[]
}
export type NewRole = RoleFields & {communityId: string; requestId?: string; type: 'role'}
export type RoleChanges = RoleFields & {asRead?: RoleFields; roleId: string; type: 'role'}

const withRoles = (state: CommunityState, change: (roles: RoleRecord[]) => RoleRecord[]) => ({
  ...state,
  communityRoles: change(state.communityRoles ?? []),
})

/** Adds the role to the cached state, which is refetched later. */
export const addRole = (
  state: CommunityState,
  communityId: string,
  roleId: string,
  {description = '', eventDiscount = 0, icon = '', name = '', secret = false}: NewRole,
) => {
  const now = Date.now()
  const role: RoleRecord = {
    benefits: {eventDiscountPercent: eventDiscount},
    communityId,
    createdAt: now,
    description,
    icon,
    id: roleId,
    name,
    roleType: 'custom',
    secret,
    updatedAt: now,
  }
  return withRoles(state, roles => [...roles, role])
}

export const changeRole = (state: CommunityState, changes: RoleChanges) => {
  const {color, description, eventDiscount, icon, name, roleId, secret} = changes
  const fields = Object.entries({color, description, icon, name, secret})
  const given = Object.fromEntries(fields.filter(([, value]) => value !== undefined))
  return withRoles(state, roles =>
    roles.map(role =>
      role.id === roleId
        ? {...role, ...given, benefits: {...role.benefits, eventDiscountPercent: eventDiscount}}
        : role,
    ),
  )
}

export const removeRole = (state: CommunityState, roleId: string) =>
  withRoles(state, roles => roles.filter(({id}) => id !== roleId))

/** Swaps the positions of two roles. Changes nothing if one of them no longer exists. */
export const swapRoles = (state: CommunityState, roleId: string, otherRoleId: string) =>
  withRoles(state, roles => {
    const one = roles.find(({id}) => id === roleId)
    const other = roles.find(({id}) => id === otherRoleId)
    if (!one || !other) return roles
    return roles.map(role => (role === one ? other : role === other ? one : role))
  })
