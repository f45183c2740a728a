import {isDeepStrictEqual} from 'node:util'
import {eventEnd, IsPositiveRsvp} from '../../../components/src/model/events/eventRecords.ts'
import type * as app from '../../../components/src/model/events/eventRecords.ts'
import type {Database, Stored} from '../database/Database.ts'

export type EventRecord = Stored<app.EventRecord>
export type ChosenTimes = app.ChosenTimes
export type RegistrationType = Stored<app.EventRegistrationType>
export type Guest = app.EventGuest
export type Going = app.RsvpStatus
export type Attendance = app.EventAttendanceRecord

export const hasEnded = (event: EventRecord, now = Date.now()) => eventEnd(event) <= now

/**
 * Removes the flyers when spread into an event. They show its name, cover, time and place, and are outdated
 * when one of these changes.
 */
export const withoutFlyers = {
  promotionImage: undefined,
  promotionImageVertical: undefined,
  promotionMediaStatus: undefined,
  promotionVideo: undefined,
}

/** Whether the flyers of both events look the same. */
export const hasSameFlyer = (one: EventRecord | null, other: EventRecord | null) =>
  (['image', 'location', 'locationData', 'name', 'timestamp', 'timezone'] as const).every(field =>
    isDeepStrictEqual(one?.[field], other?.[field]),
  )

export type Collaborators = NonNullable<EventRecord['collaborators']>

/**
 * Groups that were asked to host an event, by event. They are stored outside the event's record until they
 * accept: everybody with the event's link can read that, and could join a private group by its id.
 */
export const collabInvitesList = 'eventCollabInvites'

/** Splits the co-hosting groups by where they are stored. */
export function splitCollaborators({collaborators = {}}: EventRecord) {
  const entries = Object.entries(collaborators)
  const isAccepted = ([, {status}]: (typeof entries)[number]) => status === 'accepted'
  return {
    accepted: Object.fromEntries(entries.filter(isAccepted)),
    invited: Object.fromEntries(entries.filter(entry => !isAccepted(entry))),
  }
}

const withInvites = (event: EventRecord, invites: Collaborators | null | undefined) =>
  invites ? {...event, collaborators: {...invites, ...event.collaborators}} : event

export const readEvent = (database: Database, eventId: string) => {
  const event = database.read<EventRecord>(`events/v2/${eventId}`)
  return event && withInvites(event, database.read(`${collabInvitesList}/${eventId}`))
}

export const readAllEvents = (database: Database) => {
  const invites = database.read<Record<string, Collaborators>>(collabInvitesList) ?? {}
  return Object.entries(database.read<Record<string, EventRecord>>('events/v2') ?? {}).map(
    ([eventId, event]) => ({event: withInvites(event, invites[eventId]), eventId}),
  )
}

export const readAttendance = (database: Database, eventId: string) =>
  database.read<Record<string, Attendance>>(`eventAttendance/v2/${eventId}`) ?? {}

export const readAnswer = (database: Database, eventId: string, userId: string) =>
  database.read<Attendance>(`eventAttendance/v2/${eventId}/${userId}`)

/** The former RSVPs of users who were checked in without a registration. */
export const walkInsPath = (eventId: string) => `eventWalkIns/${eventId}`

/** Whether the user may come. Includes people on the waitlist, and those who are only interested. */
export const isInterested = (answer: Attendance | null | undefined) => IsPositiveRsvp(answer?.going)

/** The attendee's `wasAdded` after a user has registered them or checked them in, or themselves. */
export const wasAddedBy = (
  byUserId: string | undefined,
  userId: string,
  current: Attendance | null,
) => (byUserId !== userId && (!isInterested(current) || current?.wasAdded)) || undefined

const collaboratorIds = ({collaborators = {}}: EventRecord, status: string) =>
  Object.keys(collaborators).filter(groupId => collaborators[groupId]?.status === status)

/** The groups that host an event: its own, and collaborating groups that have accepted. */
export const hostingGroupIds = (event: EventRecord) =>
  [event.communityId ?? '', ...collaboratorIds(event, 'accepted')].filter(Boolean)

/** The groups that were invited to host the event too. */
export const invitedGroupIds = (event: EventRecord) => collaboratorIds(event, 'invited')

export const hostIds = ({hostUserIds = {}}: EventRecord) =>
  Object.keys(hostUserIds).filter(userId => hostUserIds[userId])

/** Whether the user created the event, or is one of its hosts. */
export const isHostedBy = (event: EventRecord, userId: string) =>
  event.ownerId === userId || hostIds(event).includes(userId)
