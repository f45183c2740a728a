import type {CommunityProfileRecord} from '../profile/communityProfileRecord'

/** A named collection of groups, such as those of a city or school. */
export type MarketplaceRecord = {
  category?: 'metro' | 'private' | 'school'
  /** The name for its residents or students. */
  demonym?: string
  /** Users with a verified email address of this domain get access. */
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
  /** Used in links. */
  vanityUri?: string
}

export type MarketplaceCommunityRecord = {
  profile?: CommunityProfileRecord
  timestampUpdated?: number
}
