import {t} from '../../ui/translations/translate'
import type {PickedLocation} from '../../ui/location/LocationFirebase'
import {type ClockTime, fromClockTime, toClockTime} from '../data/dates'
import {deviceTimezone} from '../data/deviceTimezone'
import {HOUR} from '../data/durations'
import {isWebAddress, withScheme} from '../content/webAddress'
import {
  type EventCollaborator,
  eventEnd,
  type EventRecord,
  type EventRegistrationType,
} from '../events/eventRecords'
import {NormalizedName} from '../events/rules/eventTimes'
import type {CommunityProfileRecord} from '../groups/communityProfileRecord'
import {CurrencyUtils} from '../payments/money/CurrencyUtils'

/** Who finds an event; groups that hold it together are another matter. */
export const EventPermissionKey = {
  MEMBERS_ONLY: 'membersOnly',
  PUBLIC: 'public',
  ROLE_RESTRICTED: 'role-restricted',
} as const
export type EventPermissionKey = (typeof EventPermissionKey)[keyof typeof EventPermissionKey]

/** Start and end as the clocks show them where the event is. */
export type EventTimes = {end: ClockTime; start: ClockTime; timezone: string}

export type EventForm = {
  absorbFees: boolean
  attendanceCapacity: number | null
  billingCutoffHours: number
  canRegisterInterested: boolean
  canRegisterNotGoing: boolean
  collaborators: Record<string, EventCollaborator>
  hostUserIds: readonly string[]
  image: string
  location: string
  locationData: PickedLocation | null
  name: string
  notes: string
  priorityAccess: {durationInDays: number; enabled: boolean}
  /** Off keeps the text for a second thought, and asks nobody. */
  question: {isOn: boolean; text: string}
  /** 0 for no repetition, else the number of weeks */
  recurrenceInterval: number
  registrationTypes: Record<string, EventRegistrationType>
  requiresCommunitySignUp: boolean
  times: EventTimes
  video: string
  visibility: {key: EventPermissionKey; roleIds: readonly string[]}
}

export type EventFormSource = {
  communityProfile: CommunityProfileRecord | null
  /** The day that was pressed in a calendar. */
  dateTimestamp?: number
  event: EventRecord | null
  isDuplicating: boolean
  /** The group admits nobody without its word. */
  isManualApproval: boolean
  newTypeId: string
  userId: string
}

const defaultCutoff = 12
const firstHour = 18
const usualLength = 3

const toTimes = ({start, end, timezone}: {end: number; start: number; timezone: string}) => ({
  end: toClockTime(end, timezone),
  start: toClockTime(start, timezone),
  timezone,
})

/** Tomorrow evening, or the evening of the day that was pressed. */
const proposeTimes = (dateTimestamp = 0): EventTimes => {
  const timezone = deviceTimezone()
  const day = toClockTime(dateTimestamp || Date.now() + 24 * HOUR, timezone)
  const start = fromClockTime({...day, hour: firstHour, minute: 0}, timezone)
  return toTimes({end: start + usualLength * HOUR, start, timezone})
}

const resolvePermissionKey = (event: EventRecord | null, isPrivate: boolean) => {
  if (Object.keys(event?.roleIds ?? {}).length > 0) return EventPermissionKey.ROLE_RESTRICTED
  const isHidden = event ? event.isVisibleToPublic === false : isPrivate
  return isHidden ? EventPermissionKey.MEMBERS_ONLY : EventPermissionKey.PUBLIC
}

/** An older event has one price; a copy or a draft of it has it on its types. */
const readTypes = ({event, isDuplicating, newTypeId}: EventFormSource) => {
  const {currency = 'usd', priceInCents = 0, registrationTypes} = event ?? {}
  const own = Object.entries(registrationTypes ?? {})
  const usual: [string, EventRegistrationType][] = [
    [newTypeId, {name: t('events:rsvpGoing'), order: 1}],
  ]
  const types = own.length > 0 || (event && !isDuplicating && !event.isDraft) ? own : usual
  const isMoved = priceInCents > 0 && (isDuplicating || event?.isDraft)
  return Object.fromEntries(
    types.map(([id, type]) => [id, isMoved ? {...type, currency, priceInCents} : type]),
  )
}

/** What the form shows: a stored event, a copy of one, or a proposal for a new one. */
export const toEventForm = (source: EventFormSource): EventForm => {
  const {communityProfile, dateTimestamp, event, isDuplicating, userId} = source
  const timezone = event?.timezone || deviceTimezone()
  const {durationInDays = 0, enabled = false} = (event ?? communityProfile)?.priorityAccess ?? {}
  const collaborators = Object.entries(event?.collaborators ?? {}).map(([id, entry]) => [
    id,
    isDuplicating ? {...entry, status: 'new'} : entry,
  ])
  return {
    absorbFees: event ? (event.absorbFees ?? true) : false,
    attendanceCapacity: event?.attendanceCapacity ?? null,
    billingCutoffHours:
      event?.billingCutoffHours ?? communityProfile?.paidEventCutoffInHours ?? defaultCutoff,
    canRegisterInterested: event?.canRegisterInterested ?? true,
    canRegisterNotGoing: event?.canRegisterNotGoing ?? false,
    collaborators: Object.fromEntries(collaborators),
    hostUserIds: event ? Object.keys(event.hostUserIds ?? {}) : [userId],
    image: event?.image ?? '',
    location: event?.location ?? '',
    locationData: (event?.locationData as PickedLocation | null | undefined) ?? null,
    name: NormalizedName(event),
    notes: event?.notes ?? '',
    priorityAccess: {durationInDays, enabled},
    question: {isOn: Boolean(event?.attendeeQuestions), text: event?.attendeeQuestions ?? ''},
    recurrenceInterval: isDuplicating ? 0 : (event?.recurrenceInterval ?? 0),
    registrationTypes: readTypes(source),
    requiresCommunitySignUp: event
      ? (event.requiresCommunitySignUp ?? true)
      : !source.isManualApproval,
    times: event?.timestamp
      ? toTimes({end: eventEnd(event), start: event.timestamp, timezone})
      : proposeTimes(Number(dateTimestamp) || 0),
    video: event?.video ?? '',
    visibility: {
      key: resolvePermissionKey(event, communityProfile?.isPrivate ?? false),
      roleIds: Object.keys(event?.roleIds ?? {}).filter(id => event?.roleIds?.[id]),
    },
  }
}

const trueFor = (ids: readonly string[]) => Object.fromEntries(ids.map(id => [id, true]))

export const startOf = ({start, timezone}: EventTimes) => fromClockTime(start, timezone)
export const endOf = ({end, timezone}: EventTimes) => fromClockTime(end, timezone)

export const isPriced = ({guestSettings, priceInCents = 0}: EventRegistrationType) =>
  priceInCents > 0 || (guestSettings?.priceInCents ?? 0) > 0

/** The record's fields for what is given; null takes a field away. */
export const toEventFields = (form: Partial<EventForm>, currency: string) => {
  const {
    collaborators,
    hostUserIds,
    name,
    notes,
    question,
    recurrenceInterval,
    registrationTypes,
    times,
    video,
    visibility,
    ...asTheyAre
  } = form
  const isPaid = Object.values(registrationTypes ?? {}).some(isPriced)
  return {
    ...asTheyAre,
    ...(question && {attendeeQuestions: question.isOn ? question.text.trim() : ''}),
    ...(collaborators && {
      collaborators: Object.keys(collaborators).length > 0 ? collaborators : null,
    }),
    ...(hostUserIds && {hostUserIds: trueFor(hostUserIds)}),
    ...(name !== undefined && {name: name.trim()}),
    ...(notes !== undefined && {notes: notes.trim()}),
    ...(recurrenceInterval !== undefined && {
      recurrenceInterval: recurrenceInterval || null,
      recurrenceUnits: recurrenceInterval ? 'weeks' : null,
    }),
    ...(registrationTypes && {registrationTypes, ...(isPaid && {currency})}),
    ...(times && {
      timestamp: startOf(times),
      timestampEnd: endOf(times),
      timezone: times.timezone,
    }),
    ...(video !== undefined && {video: withScheme(video)}),
    ...(visibility && {
      isVisibleToPublic: visibility.key === EventPermissionKey.PUBLIC,
      roleIds:
        visibility.key === EventPermissionKey.ROLE_RESTRICTED ? trueFor(visibility.roleIds) : null,
    }),
  }
}

type Complaint = readonly [title: string, body: string]

/** Why the event can't be saved as it is: the first reason, in the order of the form. */
export const findComplaint = (form: EventForm): Complaint | null => {
  if (!form.name.trim()) return [t('events:missingTitle'), t('events:missingTitleBody')]
  if (form.video && !isWebAddress(withScheme(form.video))) {
    return [t('events:invalidEventVideo'), t('events:invalidEventVideoBody')]
  }
  const {key, roleIds} = form.visibility
  if (key === EventPermissionKey.ROLE_RESTRICTED && roleIds.length === 0) {
    return [t('events:invalidEventRoleRestriction'), t('events:invalidEventRoleRestrictionBody')]
  }
  if (endOf(form.times) < startOf(form.times)) {
    return [t('events:endTimeError'), t('events:endTimeErrorBody')]
  }
  return null
}

/** Moves the start and keeps the length. */
export const moveStart = (times: EventTimes, change: Partial<ClockTime>): EventTimes => {
  const length = Math.abs(endOf(times) - startOf(times))
  const start = {...times.start, ...change}
  const end = toClockTime(fromClockTime(start, times.timezone) + length, times.timezone)
  return {...times, end, start}
}

/** The least price as people type it; nothing smaller can be charged, except nothing. */
export const findLeastPrice = (currency: string) =>
  CurrencyUtils.ConvertToBasicUnit(CurrencyUtils.MinimumChargeInCents(currency), currency)
