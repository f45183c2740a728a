export const BenefitType = {EXCLUSIVE: 'exclusive', PRIVATE: 'private'} as const

/** Something that members of a group get for being in it, such as a discount. */
export type BenefitRecord = {
  benefitId: string
  communityId?: string | null
  description?: string | null
  /** The code is left out for those who hold none of its roles. */
  discount?: {code?: string; description?: string} | null
  imageUrl?: string | null
  lastMessageAt?: number
  name?: string
  /** of a benefit that several groups share */
  networkId?: string | null
  roleIds?: Record<string, unknown> | null
  type?: string | null
  url?: string
}

/** Whether the viewer holds none of the roles that see the code. */
export const isCodeWithheld = ({discount, roleIds, type}: Partial<BenefitRecord>) =>
  type === BenefitType.EXCLUSIVE && !discount?.code && Object.keys(roleIds ?? {}).length > 0
