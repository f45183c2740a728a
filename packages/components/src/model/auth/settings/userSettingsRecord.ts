export type ProfilePhotoRecord = {order?: number; url?: string}

export type NotificationSetting = {enabled?: boolean; timestamp?: number}

/** By channel; `emailsAll` is a plain boolean. */
export type NotificationSettingsRecord = Record<string, NotificationSetting | boolean>

export type CheckInMilestoneRecord = {eventEndsAt?: number; eventId?: string; variant?: string}

/** A user's settings for one group. */
export type UserGroupSettings = {
  /** Only its presence counts. */
  checkInMilestone?: unknown
  checkInMilestoneByVariant?: Record<string, CheckInMilestoneRecord>
  notificationSettings?: NotificationSettingsRecord
  /**
   * "greeting" if the user has registered for an event, where they answered the other questions.
   */
  onboardingRequired?: boolean | 'greeting'
}

/** A named set of groups. */
export type NetworkRecord = {
  communityIds?: Record<string, unknown>
  networkId?: string
  visibleName?: string
}

type Marks = Record<string, unknown>

/** The user's private record, readable only by the user and the back end. */
export type UserSettingsRecord = {
  avatar?: string
  bio?: string
  communities?: Marks
  communityLastActivity?: Record<string, number>
  contactsEnabled?: boolean
  creationTimestamp?: number
  /** The contact address; the user may sign in with another one. */
  email?: string
  experiments?: Record<string, boolean | number | string>
  firstName?: string
  fullName?: string
  goals?: string
  groupSettings?: Record<string, UserGroupSettings>
  lastName?: string
  latestPendingEventTimestamp?: number
  networks?: Marks
  newGroupIds?: Marks
  notificationSettings?: NotificationSettingsRecord
  personalInviteIds?: Marks
  phoneNumber?: string
  profileLink?: string
  profilePhotos?: Record<string, ProfilePhotoRecord>
  prospectiveCommunities?: Marks
  /** When the user's roles in any group last changed. */
  rolesChangedAt?: number
}
