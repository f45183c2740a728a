import {isWebAddress, addScheme} from '@/model/content/webAddress'
import {
  defaultCutoffHours,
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
import {createDateFormat, formatLongDate} from '@/model/time/dateFormats'
import {deviceTimezone} from '@/model/time/deviceTimezone'
import {HOUR} from '@/model/time/durations'
import {t} from '@/translations/translate'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {mergeValues} from '@/ui/forms/mergeValues'
import type {PickedLocation} from '@/ui/location/LocationFirebase'

/** Who can find the event. Independent of the groups that co-host it. */
export const EventPermissionKey = {
  MEMBERS_ONLY: 'membersOnly',
  PUBLIC: 'public',
  ROLE_RESTRICTED: 'role-restricted',
} as const
export type EventPermissionKey = (typeof EventPermissionKey)[keyof typeof EventPermissionKey]

/** Start and end in the local time of the event's time zone. */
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
  /** The single price of events from before registration types; 0 if the types have their own prices. */
  priceInCents: number
  priorityAccess: {durationInDays: number; enabled: boolean}
  /** Switching it off keeps the text in the form, but attendees aren't asked. */
  question: {isOn: boolean; text: string}
  /** In weeks; 0 if the event doesn't repeat. */
  recurrenceInterval: number
  registrationTypes: Record<string, EventRegistrationType>
  requiresCommunitySignUp: boolean
  times: EventTimes
  video: string
  visibility: {key: EventPermissionKey; roleIds: readonly string[]}
}

type EventFormSource = {
  communityProfile: CommunityProfileRecord | null
  /** The day selected in the calendar. */
  dateTimestamp?: number
  event: EventRecord | null
  isDuplicating: boolean
  newTypeId: string
  userId: string
}

const defaultStartHour = 18
const defaultDurationInHours = 3

const toTimes = ({start, end, timezone}: {end: number; start: number; timezone: string}) => ({
  end: toClockTime(end, timezone),
  start: toClockTime(start, timezone),
  timezone,
})

/** Defaults to 6 pm on the day selected in the calendar, or else tomorrow. */
const proposeDefaultTimes = (dateTimestamp = 0): EventTimes => {
  const timezone = deviceTimezone()
  const day = toClockTime(dateTimestamp || Date.now() + 24 * HOUR, timezone)
  const start = fromClockTime({...day, hour: defaultStartHour, minute: 0}, timezone)
  return toTimes({end: start + defaultDurationInHours * HOUR, start, timezone})
}

const resolveEventPermissionKey = (event: EventRecord | null, isPrivate: boolean) => {
  if (Object.keys(event?.roleIds ?? {}).length > 0) return EventPermissionKey.ROLE_RESTRICTED
  const isHidden = isPrivate || event?.isVisibleToPublic === false
  return isHidden ? EventPermissionKey.MEMBERS_ONLY : EventPermissionKey.PUBLIC
}

/**
 * The registration types to edit. The single price of an older event moves to its types if the event is a
 * draft or is duplicated.
 */
const readRegistrationTypes = ({event, isDuplicating, newTypeId}: EventFormSource) => {
  const {currency = 'usd', priceInCents = 0, registrationTypes} = event ?? {}
  const storedTypes = Object.entries(registrationTypes ?? {})
  const defaultTypes: [string, EventRegistrationType][] = [
    [newTypeId, {name: t('events:rsvpGoing'), order: 1}],
  ]
  const types =
    storedTypes.length > 0 || (event && !isDuplicating && !event.isDraft)
      ? storedTypes
      : defaultTypes
  const movesPrice = priceInCents > 0 && (isDuplicating || event?.isDraft)
  const editedTypes = Object.fromEntries(
    types.map(([id, type]) => [id, {...type, ...(movesPrice && {currency, priceInCents})}]),
  )
  return isDuplicating ? reopenRegistrationTypes(editedTypes) : editedTypes
}

/** The form's initial values for an existing, duplicated or new event. */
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
      event?.billingCutoffHours ?? communityProfile?.paidEventCutoffInHours ?? defaultCutoffHours,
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
    registrationTypes: readRegistrationTypes(source),
    requiresCommunitySignUp: event
      ? (event.requiresCommunitySignUp ?? true)
      : communityProfile?.newMemberApprovalPolicy !== 'manual',
    times: event?.timestamp
      ? toTimes({end: eventEnd(event), start: event.timestamp, timezone})
      : proposeDefaultTimes(Number(dateTimestamp) || 0),
    video: event?.video ?? '',
    visibility: {
      key: resolveEventPermissionKey(event, communityProfile?.isPrivate ?? false),
      roleIds: Object.keys(event?.roleIds ?? {}).filter(id => event?.roleIds?.[id]),
    },
  }
}

const toIdRecord = (ids: readonly string[]) => Object.fromEntries(ids.map(id => [id, true]))

export const startOf = ({start, timezone}: EventTimes) => fromClockTime(start, timezone)
/**
 * When daylight saving ends, an hour occurs twice. An event that starts in the first one may end in the
 * second.
 */
export const endOf = (times: EventTimes) => {
  const {end, timezone} = times
  const time = fromClockTime(end, timezone)
  return time > startOf(times) ? time : fromClockTime(end, timezone, {isSecond: true})
}

/**
 * Whether the event is over, in which case saving sends no notifications. If an upcoming event is moved to a
 * past date, its attendees are still notified.
 */
export const isOver = (times: EventTimes, edited: EventRecord | null, now = Date.now()) =>
  endOf(times) <= now && (!edited || edited.isDraft === true || HasEventEnded(edited, now))

/** In weeks; 0 if the event doesn't repeat. Co-hosted events don't. */
const findInterval = ({collaborators, recurrenceInterval}: EventForm) =>
  Object.keys(collaborators).length > 0 ? 0 : recurrenceInterval

type EventEdit = {
  changes: Partial<EventForm>
  /** The stored event; null for a new one. */
  edited: EventRecord | null
  values: EventForm
}

/**
 * Whether the event gets another place, or no longer takes place online. The first place of a recurring event is
 * for all its dates, and so are details of a picked place, such as the entrance.
 */
export const replacesPlace = ({changes, edited}: Pick<EventEdit, 'changes' | 'edited'>) => {
  const {location, locationData, video} = edited ?? {}
  const hasNewPlace =
    changes.locationData !== undefined || (changes.location !== undefined && !locationData)
  return hasNewPlace && Boolean(location || locationData || video)
}

/**
 * Whether a date of a published recurring event gets new times or another place, so that the following dates
 * may move too.
 */
export const movesRecurringDate = ({changes, edited, values}: EventEdit) =>
  Boolean(
    (changes.times || replacesPlace({changes, edited})) &&
    edited?.recurrenceInterval &&
    !edited.isDraft &&
    findInterval(values) > 0,
  )

/** The group's currency, except for the single price of an event from before registration types. */
export const findFormCurrency = (
  edited: EventRecord | null,
  profile: CommunityProfileRecord | null,
) => (edited?.priceInCents ? edited.currency : profile?.presentmentCurrency) || 'usd'

type FieldsToStore = {
  changes: Partial<EventForm>
  currency: string
  /** All current values of the form. */
  values: EventForm
}

/**
 * Adds fields that depend on the changed ones: co-hosted events don't repeat, and a price needs its currency
 * and fee setting.
 */
const addDependentFields = ({changes, currency: groupCurrency, values}: FieldsToStore) => {
  const {absorbFees, ...others} = changes
  const weeks = findInterval(values)
  // The tickets may be older than the group's currency.
  const types = Object.values(values.registrationTypes)
  const currency = types.find(type => type.currency)?.currency ?? groupCurrency
  const isPriced = IsPaidEvent(values)
  const hasPriceChange =
    absorbFees !== undefined || !!changes.registrationTypes || changes.priceInCents !== undefined
  return {
    ...others,
    ...(isPriced && hasPriceChange && {absorbFees: values.absorbFees, currency}),
    ...((changes.collaborators || changes.recurrenceInterval !== undefined) && {
      recurrenceInterval: weeks || null,
      recurrenceUnits: weeks ? 'weeks' : null,
    }),
  }
}

type KnownField<Name> = Name extends keyof EventRecord ? unknown : never

/** Makes the type check fail for fields that `EventRecord` doesn't have. */
const checkFieldNames = <Fields extends {[Name in keyof Fields]: KnownField<Name>}>(
  fields: Fields,
) => fields

/** Converts the changed form values to fields of the event record. Null deletes a field. */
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
    ...otherFields
  } = addDependentFields(form)
  return checkFieldNames({
    ...otherFields,
    ...(question && {attendeeQuestions: question.isOn ? question.text.trim() : ''}),
    ...(collaborators && {
      collaborators: Object.keys(collaborators).length > 0 ? collaborators : null,
    }),
    ...(hostUserIds && {hostUserIds: toIdRecord(hostUserIds)}),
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
        visibility.key === EventPermissionKey.ROLE_RESTRICTED
          ? toIdRecord(visibility.roleIds)
          : null,
    }),
  })
}

/** The alert's texts, and the field to scroll to. */
type FormError = {body: string; field: keyof EventForm; title: string}

type FormToCheck = {
  currency: string
  /** The stored event; null for a new one. */
  edited: EventRecord | null
  values: EventForm
}

export const isValidEventTitle = (title: string) => title.trim() !== ''

/** The back end rejects longer descriptions. */
const maxNotesLength = 10_000

/** Returns the first validation error, or null if the event can be saved. */
export const validateEventForm = ({currency, edited, values}: FormToCheck): FormError | null => {
  const {attendanceCapacity, priceInCents, times, video, visibility} = values
  if (!isValidEventTitle(values.name)) {
    return {body: t('events:missingTitleBody'), field: 'name', title: t('events:missingTitle')}
  }
  const excess = values.notes.trim().length - maxNotesLength
  if (excess > 0) {
    return {
      body: t('shared:textTooLong', {count: excess}),
      field: 'notes',
      title: t('shared:description'),
    }
  }
  if (video && !isWebAddress(addScheme(video))) {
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
      body: describeMinimumPrice(currency),
      field: 'priceInCents',
      title: t('events:priceTooLow'),
    }
  }
  const skippedTime = [times.start, times.end].find(clock => !isOnClock(clock, times.timezone))
  if (skippedTime) {
    return {body: describeSkippedTime(skippedTime), field: 'times', title: t('events:missingTime')}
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

const formatTime = createDateFormat({timeStyle: 'short'})

const describeSkippedTime = ({day, hour, minute, month, year}: ClockTime) => {
  // Formatted in UTC, because the time doesn't exist in the event's time zone.
  const time = Date.UTC(year, month - 1, day, hour, minute)
  return t('events:missingTimeBody', {
    date: formatLongDate(time, 'UTC'),
    time: formatTime(time, 'UTC'),
  })
}

const durationOf = (times: EventTimes) => endOf(times) - startOf(times)

/** Merges date, time and duration separately: one host may change the day while another changes the hour. */
const mergeTimes = (base: EventTimes, own: EventTimes, current: EventTimes): EventTimes => {
  const isDayNew = (['year', 'month', 'day'] as const).some(
    part => base.start[part] !== own.start[part],
  )
  const isTimeNew = base.start.hour !== own.start.hour || base.start.minute !== own.start.minute
  const {day, month, year} = (isDayNew ? own : current).start
  const {hour, minute} = (isTimeNew ? own : current).start
  const start = {day, hour, minute, month, year}
  const timezone = mergeValues(base.timezone, own.timezone, current.timezone)
  const duration = durationOf(durationOf(base) === durationOf(own) ? current : own)
  return {end: toClockTime(fromClockTime(start, timezone) + duration, timezone), start, timezone}
}

/** Custom three-way merges for fields whose parts belong together, used when several hosts edit the event. */
export const eventFormMerges = {
  locationData: (_: unknown, own: EventForm['locationData']) => own,
  times: mergeTimes,
}

/** Changes the start and keeps the event's duration. */
export const moveStart = (times: EventTimes, change: Partial<ClockTime>): EventTimes => {
  const duration = Math.abs(endOf(times) - startOf(times))
  const start = {...times.start, ...change}
  const end = toClockTime(fromClockTime(start, times.timezone) + duration, times.timezone)
  return {...times, end, start}
}

/** The error for a price below the minimum that can be charged. */
export const describeMinimumPrice = (currency: string) => {
  const minimumPrice = CurrencyUtils.MinimumChargeInCents(currency)
  return t('events:priceTooLowBody', {
    price: CurrencyUtils.Format(minimumPrice, TranslationEngine.language, currency),
  })
}
