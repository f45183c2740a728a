import {type BenefitRecord, BenefitType, isCodeHidden} from '@/model/content/benefitRecord'
import {addScheme} from '@/model/content/webAddress'

/** What the editor writes. Fields that are left out stay as they are. */
export type BenefitFields = {
  communityId: string | null
  description: string | null
  discount?: {code: string; description: string} | null
  imageUrl: string | null
  name: string
  networkId: string | null
  roleIds?: Record<string, true> | null
  type?: string | null
  url: string
}

export type BenefitForm = {
  code: string
  description: string
  imageUrl: string
  /** Whoever never saw a code leaves it, and its roles, alone. */
  isCodeHidden: boolean
  name: string
  networkId: string
  roleIds: string[]
  showDiscount: boolean
  showRoleSelector: boolean
  summary: string
  url: string
}

export const toBenefitForm = (benefit: Partial<BenefitRecord>): BenefitForm => {
  const roleIds = Object.keys(benefit.roleIds ?? {})
  return {
    code: benefit.discount?.code ?? '',
    description: benefit.description ?? '',
    imageUrl: benefit.imageUrl ?? '',
    isCodeHidden: isCodeHidden(benefit),
    name: benefit.name ?? '',
    networkId: benefit.networkId ?? '',
    roleIds,
    showDiscount: Boolean(benefit.discount),
    showRoleSelector: roleIds.length > 0,
    summary: benefit.discount?.description ?? '',
    url: benefit.url ?? '',
  }
}

const hasCode = ({code, showDiscount}: BenefitForm) => showDiscount && code !== ''

/** A code that is to be kept to some roles, of which none is chosen: everybody would see it. */
export const isRoleMissing = (form: BenefitForm) =>
  hasCode(form) && form.showRoleSelector && form.roleIds.length === 0

/** The same fields as they are stored. */
export const toReadFields = (read: BenefitForm, communityId: string): BenefitFields => ({
  ...toBenefitFields(read, communityId),
  name: read.name,
  url: read.url,
})

/** Only a code can be kept to some roles. */
export const toBenefitFields = (form: BenefitForm, communityId: string): BenefitFields => {
  const isExclusive = hasCode(form) && form.showRoleSelector
  return {
    communityId: form.networkId ? null : communityId,
    description: form.description || null,
    imageUrl: form.imageUrl || null,
    name: form.name.trim(),
    networkId: form.networkId || null,
    // Whoever saves while the cursor is still in the field.
    url: addScheme(form.url),
    ...(!form.isCodeHidden && {
      discount: hasCode(form) ? {code: form.code, description: form.summary} : null,
      roleIds: isExclusive ? Object.fromEntries(form.roleIds.map(id => [id, true])) : null,
      type: isExclusive ? BenefitType.EXCLUSIVE : null,
    }),
  }
}
