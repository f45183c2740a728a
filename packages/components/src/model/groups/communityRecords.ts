import type {ThreadRecord} from '@/model/chat/chatRecords'

type Marks = Record<string, unknown>

export type CommunitySettings = {
  /** The weekly email about events; absent means on. */
  eventDigestEmail?: boolean
  /** The group doesn't appear in search results. */
  isPrivate?: boolean
  linkEmail?: string
  linkInstagram?: string
  linkLinkedIn?: string
  linkWebsite?: string
  /** "manual": an admin approves each new member. */
  newMemberApprovalPolicy?: string
}

/** The group's record for its members. The store keeps the settings separately and omits other fields. */
export type CommunityRecord = {
  announcementThreadId?: string
  communityId?: string
  /** The group's topics, by thread id. */
  communityThreads?: Record<string, ThreadRecord> | null
  creationTimestamp?: number
  eventThreads?: Marks | null
  experiments?: Marks | null
  name?: string
  ownerId?: string
  /** When the permissions or benefits of the group's roles last changed. */
  rolesChangedAt?: number
  settings?: CommunitySettings | null
  /** "support": a group whose members support all other groups. */
  type?: string
}

export type MemberMetrics = {
  allTimeEventAttendanceCount?: number
  allTimeHostCount?: number
  allTimeInviteCount?: number
  currentMonthEventAttendanceCount?: number
}

/** A user's membership in a group. */
export type CommunityMemberRecord = {
  aboutMe?: string
  /** "active": the member represents the group. "pending": they were asked to, and haven't answered. */
  ambassadorStatus?: 'active' | 'pending' | null
  badges?: Record<string, {createdAt?: number}>
  fullName?: string
  hasProfilePhoto?: boolean
  /** Inactive members are visible only to admins. */
  hidden?: boolean
  id?: string
  interests?: string
  /** Whether the member is an admin. */
  isLead?: boolean
  /** When the member last joined. */
  joinTimestamp?: number
  lastActiveTimestamp?: number
  memberOrder?: number
  /** The month since which the member says they have belonged to the group. */
  memberSinceMonth?: string
  memberSinceYear?: number
  metrics?: MemberMetrics
  profilePhotoUrl?: string
  profileUpdatedTimestamp?: number
  timestampFirstJoined?: number
  title?: string
  updatedAt?: number
}

/** Contains only changed fields. */
export type CommunityMemberChanges = {
  addedRoleIds?: string[]
  /** "pending" asks the member to represent the group. Only the member can accept. */
  ambassadorStatus?: 'active' | 'pending' | null
  asRead?: Pick<CommunityMemberRecord, 'ambassadorStatus' | 'title'> & {rolesReadAt?: number}
  communityId: string
  memberSinceMonth?: string
  memberSinceYear?: number
  /** Absent means the signed-in user. */
  memberUserId?: string
  removedRoleIds?: string[]
  title?: string
  type: 'communityMember'
}

export type CommunityMembers = Record<string, CommunityMemberRecord>

export const CommunityProspectStatus = {
  APPROVED: 'approved',
  JOINED: 'joined',
  PENDING: 'pending',
  UNKNOWN: null,
} as const
export type CommunityProspectStatus =
  (typeof CommunityProspectStatus)[keyof typeof CommunityProspectStatus]

/** @public */
export const CommunityProspectFields = {CREATION_TIMESTAMP: 'creationTimestamp'} as const

/** A user's request to join a group. */
export type CommunityProspectRecord = {
  creationTimestamp?: number
  prospectiveUserId?: string
  status?: CommunityProspectStatus | 'ignored'
}

/** A former member. */
export type CommunityAlumniRecord = {fullName?: string; timestampCreation?: number}

export const DeletionType = {
  CHAT: 'CHAT',
  DOCUMENT: 'DOCUMENT',
  EVENT: 'EVENT',
  MEMBER: 'MEMBER',
  MESSAGE: 'MESSAGE',
  SHOP: 'SHOP',
  TOPIC: 'TOPIC',
} as const
export type DeletionType = (typeof DeletionType)[keyof typeof DeletionType]

/** A deleted item of a group, which devices may still have stored. */
export type CommunityDeletionRecord = {
  documentId?: string
  eventId?: string
  memberId?: string
  messageId?: string
  threadId?: string
  timestamp?: number
  type?: DeletionType
}

/** A question that a group asks its members about themselves. */
export type IcebreakerSpec = {
  communityId?: string
  deleted?: boolean
  fieldId?: string
  prompt?: string
  timestampCreation?: number
  timestampLastModified?: number
}

/** A member's answers, by question id. */
export type IcebreakerResponses = Record<string, {valueString?: string}>

/** A Mailchimp audience, with Mailchimp's id and name. */
export type MailchimpAudience = {id: string; name: string}

/** The Mailchimp audience to which a group's members are synced. Only admins can read it. */
export type MailchimpSettingsRecord = {
  apiKey?: string
  syncedAudience?: MailchimpAudience
}
