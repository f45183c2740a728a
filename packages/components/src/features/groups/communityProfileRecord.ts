/** What anybody may see of a group. */
export type CommunityProfileRecord = {
  communityId?: string
  communityName?: string
  heroImageUrl?: string
  iconUrl?: string
}
