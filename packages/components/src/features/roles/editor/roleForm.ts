import {toPercentage} from '@/model/roles/percentage'
import type {RoleRecord} from '@/model/roles/roleRecords'

/** What an admin enters about a role, besides its members. */
export type RoleForm = {
  description: string
  /** Off, the percentage waits for the next time. */
  hasDiscount: boolean
  icon: string
  name: string
  /** whole, from 1 to 100; 0 for none */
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

/** The text that tells what is wrong, or null. */
export const validateRoleForm = ({name, percentage}: RoleForm) => {
  if (name.trim() === '') return 'roles:mustHaveName'
  if (percentage !== 0 && (percentage < 1 || percentage > 100)) return 'roles:mustHaveValidDiscount'
  return null
}

export const parsePercentage = (text: string) => Number.parseInt(text.normalize('NFKC'), 10) || 0
