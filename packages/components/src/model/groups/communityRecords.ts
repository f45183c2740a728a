import type {ThreadRecord} from '@/model/chat/chatRecords'

type Marks = Record<string, unknown>

export type CommunitySettings = {
  /** The weekly e-mail about events; absent means on. */
  eventDigestEmail?: boolean
  /** Not to be found by a search. */
  isPrivate?: boolean
  linkEmail?: string
  linkInstagram?: string
  linkLinkedIn?: string
  linkWebsite?: string
  /** "manual": an admin approves each new member. */
  newMemberApprovalPolicy?: string
}

/** What members see of their group. The store keeps its settings apart and leaves out the rest. */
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
  settings?: CommunitySettings | null
  /** "support": its members help those of every other group. */
  type?: string
}

export type MemberMetrics = {
  allTimeEventAttendanceCount?: number
  allTimeHostCount?: number
  allTimeInviteCount?: number
  currentMonthEventAttendanceCount?: number
}

/** One person's membership of a group. */
export type CommunityMemberRecord = {
  aboutMe?: string
  /** "active": represents the group. "pending": was asked to, and has not answered. */
  ambassadorStatus?: 'active' | 'pending' | null
  badges?: Record<string, {createdAt?: number}>
  fullName?: string
  hasProfilePhoto?: boolean
  /** Inactive: only admins see the member. */
  hidden?: boolean
  id?: string
  interests?: string
  /** Is an admin of the group. */
  isLead?: boolean
  /** When the person last joined. */
  joinTimestamp?: number
  lastActiveTimestamp?: number
  memberOrder?: number
  /** Since when the person says to belong. */
  memberSinceMonth?: string
  memberSinceYear?: number
  metrics?: MemberMetrics
  profilePhotoUrl?: string
  profileUpdatedTimestamp?: number
  timestampFirstJoined?: number
  title?: string
  updatedAt?: number
}

/** Only what changes is sent. */
export type CommunityMemberChanges = {
  addedRoleIds?: string[]
  /** "pending" asks the member to represent the group; only they can say yes. */
  ambassadorStatus?: 'active' | 'pending' | null
  asRead?: Pick<CommunityMemberRecord, 'ambassadorStatus' | 'title'> & {rolesReadAt?: number}
  communityId: string
  memberSinceMonth?: string
  memberSinceYear?: number
  /** By default oneself. */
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

/** One person's request to join a group. */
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

/** Something of a group that is no more, and that devices may still hold. */
export type CommunityDeletionRecord = {
  documentId?: string
  eventId?: string
  memberId?: string
  messageId?: string
  threadId?: string
  timestamp?: number
  type?: DeletionType
}

/** One question that a group asks its members about themselves. */
export type IcebreakerSpec = {
  communityId?: string
  deleted?: boolean
  fieldId?: string
  prompt?: string
  timestampCreation?: number
  timestampLastModified?: number
}

/** One member's answers, by the question's id. */
export type IcebreakerResponses = Record<string, {valueString?: string}>

/** One list of a Mailchimp account, as that service names it. */
export type MailchimpAudience = {id: string; name: string}

/** Where a group's members are passed on to; only its leaders see it. */
export type MailchimpSettingsRecord = {
  apiKey?: string
  syncedAudience?: MailchimpAudience
}
