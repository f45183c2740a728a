import type {MediaRecord} from '@/model/media/mediaRecords'
import {HOUR} from '../time/durations.ts'

/** A user's RSVP to an event. */
export const RsvpStatus = {
  GOING: 'yes',
  INTERESTED: 'maybe',
  INVITED: 'invited',
  NONE: '',
  NOT_GOING: 'no',
} as const
export type RsvpStatus = (typeof RsvpStatus)[keyof typeof RsvpStatus]

/** The status of a group that is asked to co-host an event. */
export const EventCollaboratorStatus = {
  ACCEPTED: 'accepted',
  INVITED: 'invited',
  /** selected in the editor, not invited yet */
  NEW: 'new',
  UNKNOWN: 'unknown',
} as const
export type EventCollaboratorStatus =
  (typeof EventCollaboratorStatus)[keyof typeof EventCollaboratorStatus]

export const EventPaymentStatus = {
  ERROR: 'error',
  PAID: 'paid',
  SCHEDULED: 'scheduled',
  UNKNOWN: '',
  UNSCHEDULED: 'unscheduled',
} as const
export type EventPaymentStatus = (typeof EventPaymentStatus)[keyof typeof EventPaymentStatus]

/** Built-in ids, used alongside those of an event's registration types. */
export const ReservedRegistrationTypeId = {
  /** all attendees, whatever their registration type */
  GOING: 'going',
  INTERESTED: 'interested',
  NOT_GOING: 'not-going',
  WAITLIST: 'waitlist',
} as const

type ById<Value> = Record<string, Value>

export type EventCollaborator = {
  createdBy?: string
  status?: string
  /** absent counts as true */
  visible?: boolean
}

/** A ticket of an event. */
export type EventRegistrationType = {
  /** places including guests; null and 0 mean no limit */
  cap?: number | null
  closed?: boolean
  currency?: string
  description?: string
  /** null: no guests */
  guestSettings?: {max?: number; priceInCents?: number} | null
  name?: string
  /** counts from 1 */
  order?: number
  priceInCents?: number
}

/** A registration type in a list, which also contains the built-in ones. */
export type ListedRegistrationType = EventRegistrationType & {
  /** the RSVP status after selecting it; absent means going */
  goingStatus?: RsvpStatus
  id: string
  /** how many are free without the user's own party; absent if there is no limit */
  placesLeft?: number
}

/**
 * The start and length that the host chose for all dates of a recurring event, in local time. Single dates
 * may differ, for example if the time doesn't exist because the clocks change.
 */
export type ChosenTimes = {
  /** in milliseconds; absent without an end */
  length?: number
  /** of the first date, as "2027-03-07T02:30:00" */
  start: string
}

export type EventRecord = {
  /** absent counts as true */
  absorbFees?: boolean
  /** places including guests; a number enables the waitlist */
  attendanceCapacity?: number | null
  /** the host's question to attendees */
  attendeeQuestions?: string
  /** hours before the start; 0 means 12, -1 charges immediately, absent uses the group's setting */
  billingCutoffHours?: number
  canceled?: boolean
  /** absent counts as true */
  canRegisterInterested?: boolean
  canRegisterNotGoing?: boolean
  /** only for dates that repeat an earlier one */
  chosenTimes?: ChosenTimes
  collaborators?: ById<EventCollaborator> | null
  /** absent or empty: a personal event */
  communityId?: string
  createdAt?: number
  currency?: string
  duplicateFromEventId?: string
  eventId?: string
  hostUserIds?: ById<boolean>
  image?: string
  isDraft?: boolean
  isVisibleToPublic?: boolean
  lastUpdateTimestamp?: number
  lastUpdateUserId?: string
  location?: string
  locationData?: ({label?: string} & Record<string, unknown>) | null
  minCodeVersion?: number
  name?: string
  notes?: string
  notificationMode?: string
  ownerId?: string
  priceInCents?: number
  priorityAccess?: {durationInDays?: number; enabled?: boolean}
  promotionImage?: MediaRecord
  promotionImageVertical?: MediaRecord
  promotionMediaStatus?: string
  promotionVideo?: MediaRecord
  recurrenceInterval?: number | null
  recurrenceUnits?: 'weeks' | null
  registrationTypes?: ById<EventRegistrationType> | null
  /** If only this date of a recurring event takes place elsewhere or online: the place of the following dates */
  regularPlace?: Pick<EventRecord, 'location' | 'locationData' | 'video'> | null
  /**
   * If a host has moved only this date of a recurring event: its times before that, which the following dates
   * keep
   */
  regularTimes?: Pick<EventRecord, 'timestamp' | 'timestampEnd' | 'timezone'> | null
  /** absent counts as true */
  requiresCommunitySignUp?: boolean
  /** restricts the event to the roles whose value is true */
  roleIds?: ById<boolean> | null
  /** changes with every save, even if the rest of the record that everybody can read stays the same */
  savedAt?: number
  schemaVersion?: number
  sendNotificationTimestamp?: number
  source?: string
  timestamp?: number
  /** absent or 0: see `eventEnd` */
  timestampEnd?: number
  timezone?: string
  video?: string
}

export type EventGuest = {
  checkedIn?: boolean
  /** The start for which they had checked in, before the event was postponed. */
  checkedInFor?: number
  fullName?: string
  /** counts from 1 */
  order?: number
  userId?: string
}

/** A user's RSVP to an event, and whether they checked in. */
export type EventAttendanceRecord = {
  checkedIn?: boolean
  /** The start for which they had checked in, before the event was postponed. */
  checkedInFor?: number
  fullName?: string
  going?: RsvpStatus
  guests?: ById<EventGuest>
  hosting?: boolean
  lastUpdatedAt?: number
  /** the answer to the host's question, visible to everyone who sees the attendees */
  message?: string
  /** for the hosts only; stored separately from the record */
  note?: string
  profilePhotoUrl?: string
  registrationTypeId?: string
  /** determines the position on the waitlist */
  timestampLastModified?: number
  /** added by a host, and hasn't answered since */
  wasAdded?: boolean
  /** invited personally, so that they may attend without any other permission */
  wasInvited?: boolean
}

/** In characters; applies to the answer to the host's question and to the note. */
export const longestRsvpMessage = 240

/** The text that a user has added to their RSVP, as far as the reader may see it. */
export const joinMessageAndNote = ({message, note}: EventAttendanceRecord = {}) =>
  [message, note].filter(Boolean).join(' • ')

/** By user id. */
export type EventAttendance = ById<EventAttendanceRecord>

export type EventPaymentRecord = {
  currency?: string
  /** from 0 to 1 */
  discountPercent?: number
  /** added to the prices if the group doesn't absorb the fees */
  feeInCents?: number
  guestPrices?: ById<{priceInCents?: number}>
  /** agreed with this attendee, instead of the event's current price */
  priceInCents?: number
  /** a host has set the price, so no discount applies */
  priceWasAdjusted?: boolean
  registrationTypeId?: string
  status?: EventPaymentStatus
}

/** An event in a group's list of event chats. */
export type CommunityEventActivity = {
  eventName?: string
  lastMessageAt?: number
  timestampEventEnd?: number
  timestampEventStart?: number
}

/** A section of the attendees on an event's page. */
export type RsvpSectionDescriptor = {
  expanded?: boolean
  goingStatus?: RsvpStatus
  id: string
  name?: string
  registrationTypeId?: string
}

export const IsPositiveRsvp = (status: string | undefined) =>
  status === RsvpStatus.GOING || status === RsvpStatus.INTERESTED

export const ResolveEventCollaboratorStatus = (
  status: string | undefined,
): EventCollaboratorStatus => {
  const {ACCEPTED, INVITED, NEW, UNKNOWN} = EventCollaboratorStatus
  return [ACCEPTED, INVITED, NEW].find(known => known === status) ?? UNKNOWN
}

/** Hours before the start at which paid registrations are charged, unless the event or its group sets others. */
export const defaultCutoffHours = 12

const defaultDuration = 3 * HOUR

/** When an event ends; three hours after the start if it has no end time. */
export const eventEnd = ({
  timestamp = 0,
  timestampEnd = 0,
}: Pick<EventRecord, 'timestamp' | 'timestampEnd'>) => timestampEnd || timestamp + defaultDuration
