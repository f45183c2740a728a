import type {CommunityProfileRecord} from './communityProfileRecord'

/** A named set of groups. */
export type MarketplaceRecord = {
  /** Whoever has an e-mail address there may look inside. */
  emailVerificationDomain?: string
  marketplaceId?: string
}

export type MarketplaceCommunityRecord = {
  profile?: CommunityProfileRecord
  timestampUpdated?: number
}
