import {t} from '@/translations/translate'
import {restrictablePermissions} from './permissionLists'
import type {RolePermissionKey} from './roleRecords'

const permissionKeys: readonly RolePermissionKey[] = ['admin', ...restrictablePermissions]

/** The name and description of a permission in the user's language. */
export const ResolvePermissionStrings = (permission: string) => {
  const key = permissionKeys.find(known => known === permission)
  return key
    ? {description: t(`permissions:${key}Description`), name: t(`permissions:${key}Name`)}
    : {description: '', name: ''}
}
