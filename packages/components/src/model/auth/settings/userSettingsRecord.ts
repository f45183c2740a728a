export type ProfilePhotoRecord = {order?: number; url?: string}

export type NotificationSetting = {enabled?: boolean; timestamp?: number}

/** By channel; beside them `emailsAll`, which is a plain yes or no. */
export type NotificationSettingsRecord = Record<string, NotificationSetting | boolean>

export type CheckInMilestoneRecord = {eventEndsAt?: number; eventId?: string; variant?: string}

/** A person's settings in one group. */
export type UserGroupSettings = {
  /** Only its presence counts. */
  checkInMilestone?: unknown
  checkInMilestoneByVariant?: Record<string, CheckInMilestoneRecord>
  notificationSettings?: NotificationSettingsRecord
  /** "greeting" for whoever has registered for an event, and was asked the rest there. */
  onboardingRequired?: boolean | 'greeting'
}

/** A named set of groups. */
export type NetworkRecord = {
  communityIds?: Record<string, unknown>
  networkId?: string
  visibleName?: string
}

type Marks = Record<string, unknown>

/** What only the person and the back end see. */
export type UserSettingsRecord = {
  avatar?: string
  bio?: string
  communities?: Marks
  communityLastActivity?: Record<string, number>
  contactsEnabled?: boolean
  creationTimestamp?: number
  /** Where to write to the person; the sign-in may have another address. */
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
}
