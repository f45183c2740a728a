import {toPercentage} from '@/model/roles/percentage'
import type {RoleRecord} from '@/model/roles/roleRecords'

/** The role's editable fields, without its members. */
export type RoleForm = {
  description: string
  /** Turning the discount off keeps the percentage in the form. */
  hasDiscount: boolean
  icon: string
  name: string
  /** An integer from 1 to 100; 0 for no discount. */
  percentage: number
  secret: boolean
}

export const toRoleForm = ({
  benefits,
  description = '',
  icon = '',
  name = '',
  secret = false,
}: Partial<RoleRecord> = {}): RoleForm => {
  const percentage = toPercentage(benefits?.eventDiscountPercent)
  return {description, hasDiscount: percentage > 0, icon, name, percentage, secret}
}

/** The translation key of the first validation error, or null. */
export const validateRoleForm = ({name, percentage}: RoleForm) => {
  if (name.trim() === '') return 'roles:mustHaveName'
  if (percentage !== 0 && (percentage < 1 || percentage > 100)) return 'roles:mustHaveValidDiscount'
  return null
}

export const parsePercentage = (text: string) => Number.parseInt(text.normalize('NFKC'), 10) || 0
