/** One person's membership of a group. */
export type CommunityMemberRecord = {
  ambassadorStatus?: string
  fullName?: string
  hasProfilePhoto?: boolean
  isLead?: boolean
  joinTimestamp?: number
  memberOrder?: number
  profilePhotoUrl?: string
  timestampFirstJoined?: number
  updatedAt?: number
}
