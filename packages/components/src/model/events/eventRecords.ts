import type {MediaRecord} from '@/model/media/mediaRecords'
import {HOUR} from '@/model/time/durations'

/** One person's answer to one event. */
export const RsvpStatus = {
  GOING: 'yes',
  INTERESTED: 'maybe',
  INVITED: 'invited',
  NONE: '',
  NOT_GOING: 'no',
} as const
export type RsvpStatus = (typeof RsvpStatus)[keyof typeof RsvpStatus]

/** How far another group has come with holding an event too. */
export const EventCollaboratorStatus = {
  ACCEPTED: 'accepted',
  INVITED: 'invited',
  /** chosen in the editor, not asked yet */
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

/** Ids that stand beside those of the registration types. */
export const ReservedRegistrationTypeId = {
  /** everybody who comes, whatever their type */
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
  /** places, guests included; null and 0 mean no limit */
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

/** A registration type in a list; the built-in answers stand there too. */
export type ListedRegistrationType = EventRegistrationType & {
  /** the answer that choosing it gives; absent means going */
  goingStatus?: RsvpStatus
  id: string
  /** beside the person's own party; absent where the type has no limit */
  placesLeft?: number
}

/** What the host chose for all dates, by the clock there; one date may have to differ. */
export type ChosenTimes = {
  /** in milliseconds; absent without an end */
  length?: number
  /** of the first date, as "2027-03-07T02:30:00" */
  start: string
}

export type EventRecord = {
  /** absent counts as true */
  absorbFees?: boolean
  /** places, guests included; a number makes whoever comes too late wait */
  attendanceCapacity?: number | null
  /** the host's question to whoever registers */
  attendeeQuestions?: string
  /** before the start; 0 means 12, -1 at once, absent the group's own */
  billingCutoffHours?: number
  canceled?: boolean
  /** absent counts as true */
  canRegisterInterested?: boolean
  canRegisterNotGoing?: boolean
  /** Of a date that repeats an earlier one. */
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
  /** absent counts as true */
  requiresCommunitySignUp?: boolean
  /** present on an event for some roles only */
  roleIds?: ById<boolean> | null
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
  fullName?: string
  /** counts from 1 */
  order?: number
  userId?: string
}

/** One person's answer to an event, and whether they came. */
export type EventAttendanceRecord = {
  checkedIn?: boolean
  fullName?: string
  going?: RsvpStatus
  guests?: ById<EventGuest>
  hosting?: boolean
  lastUpdatedAt?: number
  /** the answer to the hosts' question, for all who see who comes */
  message?: string
  /** for the hosts alone: it is kept beside the record */
  note?: string
  profilePhotoUrl?: string
  registrationTypeId?: string
  /** the place in the queue */
  timestampLastModified?: number
  /** by name, so that they come whatever else they may */
  wasInvited?: boolean
}

/** All that somebody wrote with their answer, as far as the reader may see it. */
export const joinMessageAndNote = ({message, note}: EventAttendanceRecord = {}) =>
  [message, note].filter(Boolean).join(' • ')

/** By user id. */
export type EventAttendance = ById<EventAttendanceRecord>

export type EventPaymentRecord = {
  currency?: string
  /** from 0 to 1 */
  discountPercent?: number
  /** charged on top of the prices, where the group doesn't bear the fees */
  feeInCents?: number
  guestPrices?: ById<{priceInCents?: number}>
  /** fixed for this person, in place of the event's */
  priceInCents?: number
  /** by hand: no discount on top of it */
  priceWasAdjusted?: boolean
  registrationTypeId?: string
  status?: EventPaymentStatus
}

/** What a group's list of event chats says of an event. */
export type CommunityEventActivity = {
  eventName?: string
  lastMessageAt?: number
  timestampEventEnd?: number
  timestampEventStart?: number
}

/** One section of the answers to an event, as its page shows them. */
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

const defaultDuration = 3 * HOUR

/** When an event ends; without an end of its own, three hours after its start. */
export const eventEnd = ({
  timestamp = 0,
  timestampEnd = 0,
}: Pick<EventRecord, 'timestamp' | 'timestampEnd'>) => timestampEnd || timestamp + defaultDuration
