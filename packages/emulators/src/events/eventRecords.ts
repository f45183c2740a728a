import type {Database} from '../database/Database.ts'
import {HOUR} from '../durations.ts'

/** What the back end itself reads of an event; everything else is kept as the app sent it. */
export type EventRecord = {
  attendanceCapacity?: number
  attendeeQuestions?: string
  canceled?: boolean
  canRegisterInterested?: boolean
  canRegisterNotGoing?: boolean
  collaborators?: Record<string, {createdBy?: string; status?: string}>
  communityId?: string
  createdAt?: number
  currency?: string
  eventId?: string
  hostUserIds?: Record<string, boolean>
  image?: string
  isDraft?: boolean
  isVisibleToPublic?: boolean
  name?: string
  ownerId?: string
  priceInCents?: number
  priorityAccess?: {durationInDays?: number; enabled?: boolean}
  recurrenceInterval?: number
  recurrenceUnits?: string
  registrationTypes?: Record<string, RegistrationType>
  requiresCommunitySignUp?: boolean
  roleIds?: Record<string, boolean>
  timestamp?: number
  timestampEnd?: number
  timezone?: string
} & Record<string, unknown>

export type RegistrationType = {
  /** places, guests included */
  cap?: number
  closed?: boolean
  currency?: string
  description?: string
  guestSettings?: {max?: number; priceInCents?: number}
  name?: string
  order?: number
  priceInCents?: number
}

export type Guest = {checkedIn?: boolean; fullName?: string; order?: number; userId?: string}

export type Going = '' | 'invited' | 'maybe' | 'no' | 'yes'

/** One person's answer to an event. */
export type Attendance = {
  checkedIn?: boolean
  fullName?: string
  going?: Going
  guests?: Record<string, Guest>
  hosting?: boolean
  lastUpdatedAt?: number
  message?: string
  profilePhotoUrl?: string
  registrationTypeId?: string
  /** the place in the queue */
  timestampLastModified?: number
}

export const eventEnd = ({timestamp = 0, timestampEnd = 0}: EventRecord) =>
  timestampEnd || timestamp + 3 * HOUR

export const readEvent = (database: Database, eventId: string) =>
  database.read<EventRecord>(`events/v2/${eventId}`)

export const readAllEvents = (database: Database) =>
  Object.entries(database.read<Record<string, EventRecord>>('events/v2') ?? {}).map(
    ([eventId, event]) => ({event, eventId}),
  )

export const readAttendance = (database: Database, eventId: string) =>
  database.read<Record<string, Attendance>>(`eventAttendance/v2/${eventId}`) ?? {}

export const readAnswer = (database: Database, eventId: string, userId: string) =>
  database.read<Attendance>(`eventAttendance/v2/${eventId}/${userId}`)

const collaboratorIds = ({collaborators = {}}: EventRecord, status: string) =>
  Object.keys(collaborators).filter(groupId => collaborators[groupId]?.status === status)

/** The groups that hold an event: its own, and those that have agreed to. */
export const holdingGroupIds = (event: EventRecord) =>
  [event.communityId ?? '', ...collaboratorIds(event, 'accepted')].filter(Boolean)

/** The groups that have been asked to hold it too. */
export const invitedGroupIds = (event: EventRecord) => collaboratorIds(event, 'invited')

export const hostIds = ({hostUserIds = {}}: EventRecord) =>
  Object.keys(hostUserIds).filter(userId => hostUserIds[userId])
