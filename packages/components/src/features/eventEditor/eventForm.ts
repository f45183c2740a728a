import {isWebAddress, withScheme} from '@/model/content/webAddress'
import {
  type EventCollaborator,
  eventEnd,
  type EventRecord,
  type EventRegistrationType,
} from '@/model/events/eventRecords'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {HasEventEnded, NormalizedName} from '@/model/events/rules/eventTimes'
import {reopenRegistrationTypes} from '@/model/events/rules/reopenRegistrationTypes'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {
  type ClockTime,
  fromClockTime,
  isOnClock,
  toClockTime,
  zoneOrDevice,
} from '@/model/time/dates'
import {deviceTimezone} from '@/model/time/deviceTimezone'
import {HOUR} from '@/model/time/durations'
import {t} from '@/translations/translate'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {mergeValues} from '@/ui/forms/mergeValues'
import type {PickedLocation} from '@/ui/location/LocationFirebase'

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
  /** One price for all, as older events have it; 0 where the types have prices of their own. */
  priceInCents: number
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

type EventFormSource = {
  communityProfile: CommunityProfileRecord | null
  /** The day that was pressed in a calendar. */
  dateTimestamp?: number
  event: EventRecord | null
  isDuplicating: boolean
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

const resolveEventPermissionKey = (event: EventRecord | null, isPrivate: boolean) => {
  if (Object.keys(event?.roleIds ?? {}).length > 0) return EventPermissionKey.ROLE_RESTRICTED
  const isHidden = isPrivate || event?.isVisibleToPublic === false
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
  const shown = Object.fromEntries(
    types.map(([id, type]) => [id, {...type, ...(isMoved && {currency, priceInCents})}]),
  )
  return isDuplicating ? reopenRegistrationTypes(shown) : shown
}

/** What the form shows: a stored event, a copy of one, or a proposal for a new one. */
export const fillFormFromEvent = (source: EventFormSource): EventForm => {
  const {communityProfile, dateTimestamp, event, isDuplicating, userId} = source
  const timezone = zoneOrDevice(event?.timezone)
  const {durationInDays = 0, enabled = false} = (event ?? communityProfile)?.priorityAccess ?? {}
  const collaborators = Object.entries(event?.collaborators ?? {}).map(([id, entry]) => [
    id,
    isDuplicating ? {createdBy: userId, status: 'new'} : entry,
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
    priceInCents: event && !isDuplicating && !event.isDraft ? (event.priceInCents ?? 0) : 0,
    priorityAccess: {durationInDays, enabled},
    question: {isOn: Boolean(event?.attendeeQuestions), text: event?.attendeeQuestions ?? ''},
    recurrenceInterval: isDuplicating ? 0 : (event?.recurrenceInterval ?? 0),
    registrationTypes: readTypes(source),
    requiresCommunitySignUp: event
      ? (event.requiresCommunitySignUp ?? true)
      : communityProfile?.newMemberApprovalPolicy !== 'manual',
    times: event?.timestamp
      ? toTimes({end: eventEnd(event), start: event.timestamp, timezone})
      : proposeTimes(Number(dateTimestamp) || 0),
    video: event?.video ?? '',
    visibility: {
      key: resolveEventPermissionKey(event, communityProfile?.isPrivate ?? false),
      roleIds: Object.keys(event?.roleIds ?? {}).filter(id => event?.roleIds?.[id]),
    },
  }
}

const trueFor = (ids: readonly string[]) => Object.fromEntries(ids.map(id => [id, true]))

export const startOf = ({start, timezone}: EventTimes) => fromClockTime(start, timezone)
/** In the night that has an hour twice, an event may end in the second when it starts in the first. */
export const endOf = (times: EventTimes) => {
  const {end, timezone} = times
  const time = fromClockTime(end, timezone)
  return time > startOf(times) ? time : fromClockTime(end, timezone, {isSecond: true})
}

/** Nobody is notified of it. Those who wait for an event hear of its new date, also of one that has passed. */
export const isOver = (times: EventTimes, edited: EventRecord | null, now = Date.now()) =>
  endOf(times) <= now && (!edited || edited.isDraft === true || HasEventEnded(edited, now))

type FieldsToStore = {
  changes: Partial<EventForm>
  currency: string
  /** All that the form shows. */
  values: EventForm
}

/** What goes along with a change: other groups end a repetition, and a price brings its terms. */
const addConsequences = ({changes, currency, values}: FieldsToStore) => {
  const {absorbFees, ...others} = changes
  const isShared = Object.keys(values.collaborators).length > 0
  const weeks = isShared ? 0 : values.recurrenceInterval
  const isPriced = IsPaidEvent(values)
  const areTermsNew =
    absorbFees !== undefined || !!changes.registrationTypes || changes.priceInCents !== undefined
  return {
    ...others,
    ...(isPriced && areTermsNew && {absorbFees: values.absorbFees, currency}),
    ...((changes.collaborators || changes.recurrenceInterval !== undefined) && {
      recurrenceInterval: weeks || null,
      recurrenceUnits: weeks ? 'weeks' : null,
    }),
  }
}

type Known<Name> = Name extends keyof EventRecord ? unknown : never

/** Fails the check for a field that the record doesn't have. */
const fieldsOfEvent = <Fields extends {[Name in keyof Fields]: Known<Name>}>(fields: Fields) =>
  fields

/** The record's fields for what has changed; null takes a field away. */
export const buildEventRecord = (form: FieldsToStore) => {
  const {
    collaborators,
    hostUserIds,
    name,
    notes,
    priceInCents,
    question,
    times,
    visibility,
    ...asTheyAre
  } = addConsequences(form)
  return fieldsOfEvent({
    ...asTheyAre,
    ...(question && {attendeeQuestions: question.isOn ? question.text.trim() : ''}),
    ...(collaborators && {
      collaborators: Object.keys(collaborators).length > 0 ? collaborators : null,
    }),
    ...(hostUserIds && {hostUserIds: trueFor(hostUserIds)}),
    ...(name !== undefined && {name: name.trim()}),
    ...(notes !== undefined && {notes: notes.trim()}),
    ...(priceInCents !== undefined && {priceInCents: priceInCents || null}),
    ...(times && {
      timestamp: startOf(times),
      timestampEnd: endOf(times),
      timezone: times.timezone,
    }),
    ...(visibility && {
      isVisibleToPublic: visibility.key === EventPermissionKey.PUBLIC,
      roleIds:
        visibility.key === EventPermissionKey.ROLE_RESTRICTED ? trueFor(visibility.roleIds) : null,
    }),
  })
}

/** What keeps a form from being saved, and the part of it that is wrong. */
type Complaint = {body: string; field: keyof EventForm; title: string}

type FormToCheck = {
  currency: string
  /** The stored event, unless a new one is made. */
  edited: EventRecord | null
  values: EventForm
}

export const isValidEventTitle = (title: string) => title.trim() !== ''

/** What the back end takes of a description. */
const longestNotes = 10_000

/** The first reason why the event can't be saved as it is. */
export const validateEventForm = ({currency, edited, values}: FormToCheck): Complaint | null => {
  const {attendanceCapacity, priceInCents, times, video, visibility} = values
  if (!isValidEventTitle(values.name)) {
    return {body: t('events:missingTitleBody'), field: 'name', title: t('events:missingTitle')}
  }
  const excess = values.notes.trim().length - longestNotes
  if (excess > 0) {
    return {
      body: t('shared:textTooLong', {count: excess}),
      field: 'notes',
      title: t('shared:description'),
    }
  }
  if (video && !isWebAddress(withScheme(video))) {
    return {
      body: t('events:invalidEventVideoBody'),
      field: 'video',
      title: t('events:invalidEventVideo'),
    }
  }
  if ((attendanceCapacity ?? 0) < 0) {
    return {
      body: t('events:invalidAttendanceLimitBody'),
      field: 'attendanceCapacity',
      title: t('events:invalidAttendanceLimit'),
    }
  }
  if (visibility.key === EventPermissionKey.ROLE_RESTRICTED && visibility.roleIds.length === 0) {
    return {
      body: t('events:invalidEventRoleRestrictionBody'),
      field: 'visibility',
      title: t('events:invalidEventRoleRestriction'),
    }
  }
  const isPriceNew = priceInCents !== (edited?.priceInCents ?? 0)
  if (
    isPriceNew &&
    priceInCents > 0 &&
    priceInCents < CurrencyUtils.MinimumChargeInCents(currency)
  ) {
    return {
      body: describeLeastPrice(currency),
      field: 'priceInCents',
      title: t('events:priceTooLow'),
    }
  }
  const missing = [times.start, times.end].find(clock => !isOnClock(clock, times.timezone))
  if (missing) {
    return {body: describeMissingTime(missing), field: 'times', title: t('events:missingTime')}
  }
  if (endOf(times) < startOf(times)) {
    return {body: t('events:endTimeErrorBody'), field: 'times', title: t('events:endTimeError')}
  }
  if (edited?.priceInCents && !edited.isDraft && priceInCents === 0) {
    return {
      body: t('events:paidToFreeBody'),
      field: 'priceInCents',
      title: t('events:paidToFreeTitle'),
    }
  }
  return null
}

const describeMissingTime = ({day, hour, minute, month, year}: ClockTime) => {
  // In UTC, where every hour exists.
  const time = Date.UTC(year, month - 1, day, hour, minute)
  const write = (style: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(TranslationEngine.language, {...style, timeZone: 'UTC'}).format(time)
  return t('events:missingTimeBody', {
    date: write({dateStyle: 'long'}),
    time: write({timeStyle: 'short'}),
  })
}

const lengthOf = (times: EventTimes) => endOf(times) - startOf(times)

/** One host moves the day, another the hour, a third makes it longer. */
const mergeTimes = (over: EventTimes, own: EventTimes, current: EventTimes): EventTimes => {
  const isDayNew = (['year', 'month', 'day'] as const).some(
    part => over.start[part] !== own.start[part],
  )
  const isTimeNew = over.start.hour !== own.start.hour || over.start.minute !== own.start.minute
  const {day, month, year} = (isDayNew ? own : current).start
  const {hour, minute} = (isTimeNew ? own : current).start
  const start = {day, hour, minute, month, year}
  const timezone = mergeValues(over.timezone, own.timezone, current.timezone)
  const length = lengthOf(lengthOf(over) === lengthOf(own) ? current : own)
  return {end: toClockTime(fromClockTime(start, timezone) + length, timezone), start, timezone}
}

/** Several hosts may plan at the same time: what belongs together isn't taken from both of them. */
export const eventFormMerges = {
  locationData: (_: unknown, own: EventForm['locationData']) => own,
  times: mergeTimes,
}

/** Moves the start and keeps the length. */
export const moveStart = (times: EventTimes, change: Partial<ClockTime>): EventTimes => {
  const length = Math.abs(endOf(times) - startOf(times))
  const start = {...times.start, ...change}
  const end = toClockTime(fromClockTime(start, times.timezone) + length, times.timezone)
  return {...times, end, start}
}

/** Nothing smaller can be charged, except nothing. */
export const describeLeastPrice = (currency: string) => {
  const least = CurrencyUtils.MinimumChargeInCents(currency)
  return t('events:priceTooLowBody', {
    price: CurrencyUtils.Format(least, TranslationEngine.language, currency),
  })
}
