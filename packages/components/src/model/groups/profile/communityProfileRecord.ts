import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'

/** The private information that a group requests from new members. */
export type NewMemberSettings = {
  birthDate?: boolean
  /** Question texts by id. */
  customQuestions?: Record<string, string>
  emergencyContact?: boolean
  gender?: boolean
  ghin?: boolean
  mailingAddress?: boolean
  phoneNumber?: boolean
}

/** A group's public profile. */
export type CommunityProfileRecord = {
  ambassadorUserIds?: Record<string, unknown>
  communityId?: string
  /** Used if `iconUrl` is missing. */
  communityLogo?: string
  communityName?: string
  countryCode?: string
  description?: string
  /** Shows "support levels" instead of "memberships". */
  donationsDemo?: boolean
  /** The waivers that members sign, by document id. */
  eSignDocuments?: Record<string, {version?: number}>
  freeTrialNumDays?: number
  /** Whether admins can ask the group's assistant questions. */
  hasGroupSearch?: boolean
  heroImageUrl?: string
  iconUrl?: string
  isGroupFull?: boolean
  /** The group doesn't appear in search results. */
  isPrivate?: boolean
  latestEventCreationTimestamp?: number
  latestPendingEventTimestamp?: number
  leaderMessage?: {authorId?: string; body?: string}
  leadUserIds?: Record<string, boolean>
  locationName?: string
  /** The marketplace that contains the group. */
  marketplaceId?: string
  membershipAcceptedProductIds?: Record<string, unknown>
  membershipLaunchedAt?: number
  membershipPlans?: Record<string, MembershipPlanRecord>
  /** "required": members must pay. "supporting": paying is optional. */
  membershipType?: string
  metrics?: {countActiveMembers?: number}
  /** "manual": an admin approves each new member. */
  newMemberApprovalPolicy?: string
  newMemberSettings?: NewMemberSettings
  /** Absent means 12. */
  paidEventCutoffInHours?: number
  presentmentCurrency?: string
  priorityAccess?: {durationInDays?: number; enabled?: boolean}
  requirements?: string
  /** Absent means "America/New_York". */
  timezone?: string
  /** The name in the group's short link. */
  vanityUrl?: string
}
