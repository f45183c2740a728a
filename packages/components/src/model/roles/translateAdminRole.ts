import {t} from '@/translations/translate'
import type {RoleRecord} from './roleRecords'

/**
 * The translations of `permissions:adminName`. A group's admin role has this name in the founder's language, and
 * leaders can't change it.
 */
const defaultNames = ['Admin', '管理者']

/** Translates the name of the admin role into the user's language. */
export const translateAdminRole = (role: RoleRecord): RoleRecord =>
  role.roleType === 'admin' && defaultNames.includes(role.name ?? '')
    ? {...role, name: t('permissions:adminName')}
    : role
