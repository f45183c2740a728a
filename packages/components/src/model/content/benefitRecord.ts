export const BenefitType = {EXCLUSIVE: 'exclusive', PRIVATE: 'private'} as const

/** A perk for members of a group, such as a discount. */
export type BenefitRecord = {
  benefitId: string
  communityId?: string | null
  description?: string | null
  /** The back end omits the code for members without one of the benefit's roles. */
  discount?: {code?: string; description?: string} | null
  imageUrl?: string | null
  lastMessageAt?: number
  name?: string
  /** Set for benefits that several groups share. */
  networkId?: string | null
  roleIds?: Record<string, unknown> | null
  type?: string | null
  url?: string
}

/** Whether the back end has omitted the code because the user has none of the required roles. */
export const isCodeHidden = ({discount, roleIds, type}: Partial<BenefitRecord>) =>
  type === BenefitType.EXCLUSIVE && !discount?.code && Object.keys(roleIds ?? {}).length > 0
