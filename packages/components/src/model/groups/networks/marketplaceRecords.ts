import type {CommunityProfileRecord} from '../profile/communityProfileRecord'

/** A named set of groups. */
export type MarketplaceRecord = {
  category?: 'metro' | 'private' | 'school'
  /** What its people are called. */
  demonym?: string
  /** Whoever has an e-mail address there may look inside. */
  emailVerificationDomain?: string
  iconEmoji?: string
  iconUri?: string
  location?: string
  logoBackgroundColor?: string
  logoUri?: string
  marketplaceId?: string
  nameAbbrev?: string
  nameFull?: string
  photoUriHighRes?: string
  photoUriLowRes?: string
  /** Its name in links. */
  vanityUri?: string
}

export type MarketplaceCommunityRecord = {
  profile?: CommunityProfileRecord
  timestampUpdated?: number
}
