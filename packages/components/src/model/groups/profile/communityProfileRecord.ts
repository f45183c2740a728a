import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'

/** What a group asks new members to tell its leaders in private. */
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

/** What anybody may see of a group. */
export type CommunityProfileRecord = {
  ambassadorUserIds?: Record<string, unknown>
  communityId?: string
  /** Read where there is no `iconUrl`. */
  communityLogo?: string
  communityName?: string
  countryCode?: string
  description?: string
  /** Members are told of support levels in place of memberships. */
  donationsDemo?: boolean
  /** The waivers that members sign, by document id. */
  eSignDocuments?: Record<string, {version?: number}>
  freeTrialNumDays?: number
  /** The group can be asked questions. */
  hasGroupSearch?: boolean
  heroImageUrl?: string
  iconUrl?: string
  isGroupFull?: boolean
  /** Not to be found by a search. */
  isPrivate?: boolean
  latestEventCreationTimestamp?: number
  latestPendingEventTimestamp?: number
  leaderMessage?: {authorId?: string; body?: string}
  leadUserIds?: Record<string, boolean>
  locationName?: string
  /** The named set of groups that it stands in. */
  marketplaceId?: string
  membershipAcceptedProductIds?: Record<string, unknown>
  membershipLaunchedAt?: number
  membershipPlans?: Record<string, MembershipPlanRecord>
  /** "required": only those who pay may join. "supporting": whoever likes pays. */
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
