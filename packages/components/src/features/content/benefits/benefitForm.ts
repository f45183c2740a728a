import {type BenefitRecord, BenefitType, isCodeHidden} from '@/model/content/benefitRecord'
import {addScheme} from '@/model/content/webAddress'

/** The fields to save. Omitted fields stay unchanged. */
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
  /** The editor can't see the code, so saving changes neither the code nor its roles. */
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

/** Whether the code is restricted to roles, but none is selected. Everybody would see it. */
export const isRoleMissing = (form: BenefitForm) =>
  hasCode(form) && form.showRoleSelector && form.roleIds.length === 0

/** The stored values of the same fields, without the corrections made on saving. */
export const toBaseFields = (baseForm: BenefitForm, communityId: string): BenefitFields => ({
  ...toBenefitFields(baseForm, communityId),
  name: baseForm.name,
  url: baseForm.url,
})

/** Roles only apply to benefits with a code. */
export const toBenefitFields = (form: BenefitForm, communityId: string): BenefitFields => {
  const isExclusive = hasCode(form) && form.showRoleSelector
  return {
    communityId: form.networkId ? null : communityId,
    description: form.description || null,
    imageUrl: form.imageUrl || null,
    name: form.name.trim(),
    networkId: form.networkId || null,
    // The field adds the scheme on blur, which may not have happened yet.
    url: addScheme(form.url),
    ...(!form.isCodeHidden && {
      discount: hasCode(form) ? {code: form.code, description: form.summary} : null,
      roleIds: isExclusive ? Object.fromEntries(form.roleIds.map(id => [id, true])) : null,
      type: isExclusive ? BenefitType.EXCLUSIVE : null,
    }),
  }
}
