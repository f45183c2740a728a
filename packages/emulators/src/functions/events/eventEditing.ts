import {isDeepStrictEqual} from 'node:util'
import {eventEnd} from '../../../../components/src/model/events/eventRecords.ts'
import {mergeIntoRecord, isUnchanged} from '../../threeWayMerge.ts'
import {listActiveParticipants} from '../../chat/unansweredChats.ts'
import {postEventUpdate} from '../../chat/eventUpdates.ts'
import {isFlag, isRecordOf, isNumber, isRecord, isText} from '../../checks.ts'
import type {Check} from '../../checks.ts'
import type {Database} from '../../database/Database.ts'
import {DAY} from '../../durations.ts'
import {updateCheckIns} from '../../events/checkIn.ts'
import {isZone} from '../../events/localTime.ts'
import {hasEnded, hostIds, readAttendance, readEvent} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {isForRoles} from '../../events/eventRights.ts'
import {preserveTickets} from '../../events/preserveTickets.ts'
import {isMoved} from '../../events/moves.ts'
import {listTypes, listWaiting} from '../../events/places.ts'
import type {ListedType} from '../../events/places.ts'
import {saveEvent} from '../../events/saveEvent.ts'
import {
  isAnnounced,
  listNewHosts,
  newEventBy,
  notifyInvitedGroups,
  notifyNewHosts,
  notifyOfEvent,
  recordAnnouncement,
} from '../../events/notifyOfEvent.ts'
import {FunctionError, failedPrecondition} from '../../FunctionError.ts'
import {newId} from '../../ids.ts'
import {correctReminders} from '../../notifications/reminders.ts'
import {currencyOf, isBeingSold} from '../../payments/events/eventHolds.ts'
import {isChargeable, minimumCharge} from '../../payments/platformFee.ts'
import {isAdmitted} from '../../records/admission.ts'
import {hasBlockBetween} from '../../records/blocks.ts'
import {readGroup} from '../../records/groups.ts'
import {findMember, isBanned, readPermissions, readRoles} from '../../records/membership.ts'
import {displayName, readSettings} from '../../records/people.ts'
import {sharesGroup} from '../../records/contactRights.ts'
import {isGroupInactive} from '../../records/inactiveGroups.ts'
import {readId, readText, rejectUnknownFields, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireRoles} from '../groups/requireRoles.ts'
import {createOnceOrAmend} from '../idempotency.ts'
import {
  enforceAddedAttendeesLimit,
  requireEditableEvent,
  requireUncanceled,
} from './requireEvent.ts'

const isCount: Check = value => isNumber(value) && Number(value) >= 0
const isWholeCount: Check = value => Number.isInteger(value) && isCount(value)
/** The end of the year 9999, so that dates calculated from a timestamp are valid too. */
const maxTimestamp = Date.UTC(9999, 11, 31)
const isTimestamp: Check = value => isWholeCount(value) && Number(value) <= maxTimestamp
const optional =
  (check: Check): Check =>
  value =>
    value === undefined || value === null || check(value)

const isTicket: Check = value =>
  isRecord(value) &&
  [value.cap, value.order, value.priceInCents].every(optional(isCount)) &&
  [value.currency, value.description, value.name].every(optional(isText)) &&
  optional(isRecordOf(optional(isCount)))(value.guestSettings)

/** The app sends these fields too. The back end sets them itself. */
const ignoredFields = {
  communityId: isText,
  createdAt: isTimestamp,
  eventId: isText,
  lastUpdateTimestamp: isTimestamp,
  lastUpdateUserId: isText,
  notificationMode: isText,
  ownerId: isText,
  sendNotificationTimestamp: isTimestamp,
  source: isText,
} satisfies Partial<Record<keyof EventRecord, Check>>

/** Fields that only other callables or the back end change. */
type NonEditableField =
  | 'canceled'
  | 'chosenTimes'
  | 'isDraft'
  | 'promotionImage'
  | 'promotionImageVertical'
  | 'promotionMediaStatus'
  | 'promotionVideo'
  | 'savedAt'
  | 'schemaVersion'

type EditableField = Exclude<keyof EventRecord, NonEditableField | keyof typeof ignoredFields>

/** Screens can't format times in an unknown time zone. */
const isTimezone: Check = value => value === '' || (isText(value) && isZone(value))

/** Fields that hosts can edit, with their validation. */
const editableFields: Readonly<Record<EditableField, Check>> = {
  absorbFees: isFlag,
  attendanceCapacity: isCount,
  attendeeQuestions: isText,
  // -1 charges users when they register.
  billingCutoffHours: value => value === -1 || isWholeCount(value),
  canRegisterInterested: isFlag,
  canRegisterNotGoing: isFlag,
  collaborators: isRecordOf(isRecord),
  currency: isText,
  duplicateFromEventId: isText,
  hostUserIds: isRecordOf(isFlag),
  image: isText,
  isVisibleToPublic: isFlag,
  location: isText,
  locationData: isRecord,
  minCodeVersion: isNumber,
  name: isText,
  notes: isText,
  priceInCents: isCount,
  priorityAccess: value =>
    isRecord(value) &&
    optional(isFlag)(value.enabled) &&
    optional(isWholeCount)(value.durationInDays),
  recurrenceInterval: value => isWholeCount(value) && Number(value) <= 520,
  recurrenceUnits: isText,
  registrationTypes: isRecordOf(isTicket),
  regularPlace: value =>
    isRecord(value) &&
    optional(isRecord)(value.locationData) &&
    [value.location, value.video].every(optional(isText)),
  regularTimes: value =>
    isRecord(value) &&
    isTimestamp(value.timestamp) &&
    optional(isTimestamp)(value.timestampEnd) &&
    optional(isTimezone)(value.timezone),
  requiresCommunitySignUp: isFlag,
  roleIds: isRecordOf(isFlag),
  timestamp: isTimestamp,
  timestampEnd: isTimestamp,
  timezone: isTimezone,
  video: isText,
}

/** A value of null removes the field. */
function readChanges(input: unknown): EventRecord {
  const record = isRecord(input) ? input : {}
  rejectUnknownFields(record, {...editableFields, ...ignoredFields})
  const changes = Object.entries(editableFields).filter(([field]) => field in record)
  const invalid = changes.find(([field, check]) => !optional(check)(record[field]))
  if (invalid) {
    const [field] = invalid
    throw new FunctionError('invalid-argument', `The event’s ${field} is invalid`, {field})
  }
  return Object.fromEntries(changes.map(([field]) => [field, record[field] ?? undefined]))
}

/** The prices of the event and its tickets. Tickets can have different currencies. */
const listPrices = ({currency, priceInCents = 0, registrationTypes = {}}: EventRecord) => [
  {currency: currency || 'usd', price: priceInCents},
  ...Object.values(registrationTypes).flatMap(type =>
    [type.priceInCents ?? 0, type.guestSettings?.priceInCents ?? 0].map(price => ({
      currency: type.currency || currency || 'usd',
      price,
    })),
  ),
]

const isPrice = ({currency, price}: {currency: string; price: number}) =>
  Number.isInteger(price) && (price === 0 || price >= minimumCharge(currency))

/**
 * Keeps the status of groups that have been invited or have accepted. Other groups are invited when the
 * event is published.
 */
export function mergeCollaborators(event: EventRecord, before: EventRecord | null): EventRecord {
  const pendingStatus = event.isDraft ? 'new' : 'invited'
  const entries = Object.entries(event.collaborators ?? {}).map(([groupId, entry]) => {
    const existing = before?.collaborators?.[groupId]
    const wasInvited = existing?.status === 'accepted' || existing?.status === 'invited'
    // The user who invited a group is notified of its answer, so later edits don't replace them.
    const {createdBy} = existing ?? entry
    return [groupId, {createdBy, status: wasInvited ? existing.status : pendingStatus}]
  })
  if (entries.length === 0) return {...event, collaborators: undefined}
  const withoutRecurrence = {recurrenceInterval: undefined, recurrenceUnits: undefined}
  // Other groups accept a single date, so a co-hosted event can't repeat.
  return {...event, ...withoutRecurrence, collaborators: Object.fromEntries(entries)}
}

const mayHost = (database: Database, {communityId}: EventRecord, userId: string, id: string) =>
  communityId
    ? findMember(database, communityId, id) !== null && !hasBlockBetween(database, userId, id)
    : id === userId || sharesGroup(database, userId, id)

/** A duplicated event gets the hosts of the original, some of whom may have left the group. */
function removeFormerHosts(database: Database, event: EventRecord, userId: string): EventRecord {
  const source = readEvent(database, event.duplicateFromEventId ?? '')
  if (!source) return event
  const originalHosts = hostIds(source)
  const hosts = hostIds(event).filter(
    id => !originalHosts.includes(id) || mayHost(database, event, userId, id),
  )
  const remaining = hosts.length > 0 ? hosts : [userId]
  return {...event, hostUserIds: Object.fromEntries(remaining.map(id => [id, true]))}
}

const isLongOver = (event: EventRecord) => hasEnded(event, Date.now() - 365 * DAY)

/** Throws an error if the event is invalid. */
export function validateEvent(call: Call, event: EventRecord, before: EventRecord | null) {
  const {database} = call.world
  const {communityId, isDraft, name = '', timestamp = 0, timestampEnd} = event
  const prices = listPrices(event)
  const knownPrices = before ? listPrices(before) : []
  // Older events may have a price below today's minimum.
  const isKnown = (price: number) => knownPrices.some(known => known.price === price)
  if (!prices.every(ticket => isKnown(ticket.price) || isPrice(ticket))) {
    throw failedPrecondition('A price is invalid')
  }
  // An unsupported currency can't be charged. Existing events keep theirs.
  const canCharge = ({currency}: {currency: string}) =>
    isChargeable(currency) || knownPrices.some(known => known.currency === currency)
  const isSold = prices.some(({price}) => price > 0)
  if (isSold && !prices.every(canCharge)) {
    throw failedPrecondition('The currency is not supported')
  }
  const isChanged = (field: keyof EventRecord) =>
    JSON.stringify(event[field]) !== JSON.stringify(before?.[field])
  if (communityId) {
    const profile: {isPrivate?: boolean} | null = readGroup(database, communityId)
    if (profile?.isPrivate && event.isVisibleToPublic && isChanged('isVisibleToPublic')) {
      throw failedPrecondition('A private group can’t have public events')
    }
    const existingRoleIds = before?.roleIds ?? {}
    const added = Object.entries(event.roleIds ?? {}).flatMap(([id, isChosen]) =>
      isChosen && !existingRoleIds[id] ? id : [],
    )
    requireRoles(readRoles(database, communityId), added)
  }
  const {userId} = requirePerson(call)
  const newPartners = Object.entries(event.collaborators ?? {}).filter(
    ([groupId]) => !before?.collaborators?.[groupId],
  )
  const isPartner = ([groupId, {createdBy = userId}]: (typeof newPartners)[number]) =>
    createdBy === userId &&
    readGroup(database, groupId) !== null &&
    !isBanned(database, groupId, userId)
  if (!newPartners.every(isPartner)) throw failedPrecondition('A co-hosting group is invalid')
  const isNewlyInvited = (groupId: string) =>
    event.collaborators?.[groupId]?.status === 'invited' &&
    before?.collaborators?.[groupId]?.status !== 'invited'
  const invitedIds = Object.keys(event.collaborators ?? {}).filter(isNewlyInvited)
  // A draft or a duplicated event may name a group that has since become inactive.
  if (invitedIds.some(groupId => isGroupInactive(database, groupId))) {
    const reason = {reason: 'partner-resting'}
    throw new FunctionError('failed-precondition', 'An invited group is inactive', reason)
  }
  // Members of the other groups couldn't see an event for certain roles.
  const isShared = Object.keys(event.collaborators ?? {}).length > 0
  if (isShared && isForRoles(event) && (newPartners.length > 0 || isChanged('roleIds'))) {
    throw failedPrecondition('An event for certain roles can’t have co-hosting groups')
  }
  const existingHosts = hostIds(before ?? {})
  const isPossible = (id: string) =>
    existingHosts.includes(id) || mayHost(database, event, userId, id)
  if (!hostIds(event).every(isPossible)) {
    throw failedPrecondition('A host is not a member of the group, or can’t be contacted')
  }
  // The caller has agreed to host the event, and so has everybody who writes in its chat.
  const hasAgreed = (id: string) =>
    id === userId ||
    listActiveParticipants(database, event.eventId ?? '', {chatType: 'chatEvent'}).has(id)
  const hosts = hostIds(event)
  if (!communityId && hosts.length > 0 && isChanged('hostUserIds') && !hosts.some(hasAgreed)) {
    const reason = {reason: 'only-host'}
    throw new FunctionError('failed-precondition', 'None of the hosts has agreed', reason)
  }
  if (isDraft) return
  if (!name.trim() || !timestamp) throw failedPrecondition('An event needs a name and a time')
  if (timestampEnd && timestampEnd < timestamp)
    throw failedPrecondition('The event ends before it starts')
  // Events of the last year can be added later, and older published ones can still be edited.
  if (isLongOver(event) && !(before && !before.isDraft && isLongOver(before))) {
    const reason = {reason: 'long-over'}
    throw new FunctionError('failed-precondition', 'The event ended more than a year ago', reason)
  }
  const hasAccount =
    !!communityId && database.read(`stripe/communityToAccountMap/${communityId}`) !== null
  const wasPriced = before && !before.isDraft && listPrices(before).some(({price}) => price > 0)
  if (isSold && !hasAccount && !wasPriced) {
    const reason = {reason: 'no-payout-account'}
    throw new FunctionError('failed-precondition', 'Link a bank account first', reason)
  }
}

const hasPrice = ({guestSettings, priceInCents}: ListedType) =>
  Boolean(priceInCents || guestSettings?.priceInCents)

/** The currency can't change once somebody has agreed to pay in it, unless the ticket becomes free. */
function requireSameCurrency(database: Database, event: EventRecord, before: EventRecord) {
  const types = new Map(listTypes(event).map(type => [type.id, type]))
  const hasNewCurrency = (former: ListedType) => {
    const type = types.get(former.id)
    return type && hasPrice(type) && currencyOf(event, type) !== currencyOf(before, former)
  }
  const changedTypes = listTypes(before).filter(hasNewCurrency)
  if (changedTypes.some(({id}) => isBeingSold(database, before, id))) {
    const reason = {reason: 'currency-agreed'}
    throw new FunctionError(
      'failed-precondition',
      'A user has already agreed to pay in the current currency',
      reason,
    )
  }
}

/**
 * Nobody was notified about an event that was over when it was published. If it gets a future date, it
 * counts as new. An event that people know was moved to the past later, for example by a mistyped year.
 */
function treatUnannouncedAsDraft(database: Database, before: EventRecord | null) {
  if (!before || (before.createdAt ?? 0) <= eventEnd(before)) return before
  const {eventId = ''} = before
  const isKnown =
    isAnnounced(database, eventId) ||
    Object.values(readAttendance(database, eventId)).some(({hosting}) => !hosting)
  return isKnown ? before : {...before, isDraft: true}
}

/**
 * Returns the users who get or lose a place through the change. They are notified of that instead of the
 * other changes, unless the time or location also changes.
 */
function listWaitlistChanges(database: Database, event: EventRecord, before: EventRecord) {
  if (isMoved(event, before)) return new Set<string>()
  const attendance = readAttendance(database, event.eventId ?? '')
  const waitlistBefore = new Set(listWaiting(before, attendance))
  return waitlistBefore.symmetricDifference(new Set(listWaiting(event, attendance)))
}

/**
 * Notifies new hosts, groups invited to co-host, and the people selected by `mode`. Past events cause no
 * notifications, unless an upcoming event was moved to the past.
 */
export const notifyAboutSavedEvent = (
  call: Call,
  event: EventRecord,
  saved: EventRecord | null,
  mode: string,
) => {
  const {userId} = requirePerson(call)
  const before = treatUnannouncedAsDraft(call.world.database, saved)
  const isNew = !before || before.isDraft === true
  if (hasEnded(event) && (isNew || hasEnded(before))) return
  notifyInvitedGroups(call.world, event, before, userId)
  const newHostIds = listNewHosts(event, before, userId)
  notifyNewHosts(call.world, event, before, userId)
  const waitlistChanges = isNew
    ? new Set<string>()
    : listWaitlistChanges(call.world.database, event, before)
  const shouldNotify = mode !== '' && mode !== 'silent'
  const hasMoved = !isNew && isMoved(event, before)
  // The event is saved even if the caller has reached the daily limit of notifications.
  const isLimitReached = shouldNotify && !call.world.rateLimiter.consume('groupNews', userId)
  // Attendees would otherwise come at the old time or to the old place.
  const limitedMode = hasMoved ? 'rsvpedOnly' : 'silent'
  const author = displayName(readSettings(call.world.database, userId))
  notifyOfEvent(call.world, event, isLimitReached ? limitedMode : mode, {
    before: isNew ? undefined : before,
    body: isNew ? newEventBy(author) : ['This event was changed', 'イベントの内容が変更されました'],
    misinformedIds: isNew ? undefined : correctReminders(call.world, event, before),
    includesUser: id => !newHostIds.includes(id) && !waitlistChanges.has(id),
    isMoved: hasMoved,
    isNew,
    senderId: userId,
    type: isNew ? 'Event_NewEvent' : 'Event_Changed',
  })
  if (mode === 'allMembers' && !isLimitReached) recordAnnouncement(call.world, event)
}

function enforceAddedHostsLimit(call: Call, event: EventRecord, before: EventRecord | null) {
  const existingHosts = [requirePerson(call).userId, ...hostIds(before ?? {})]
  const added = hostIds(event).filter(id => !existingHosts.includes(id))
  enforceAddedAttendeesLimit(call, event, added)
}

const canCreateEvents = (database: Database, groupId: string, userId: string) => {
  const granted = readPermissions(database, groupId, userId)
  return Boolean(granted.admin || (granted.eventsCreate && isAdmitted(database, groupId, userId)))
}

/**
 * Publishing needs the permission to create events, from either the caller or the draft's owner. Users
 * who can edit all events can also publish.
 */
export function requireCanPublish(call: Call, {communityId = '', ownerId = ''}: EventRecord) {
  const {claims, userId} = requirePerson(call)
  const {database} = call.world
  const canPublish =
    [userId, ownerId].some(id => canCreateEvents(database, communityId, id)) ||
    readPermissions(database, communityId, userId).eventsWrite
  if (communityId && !canPublish && claims.admin !== true) {
    throw new FunctionError('permission-denied', 'Only for users who can create events')
  }
}

/** Returns the event's id. A published draft keeps its id. */
function createEvent(payload: Payload, call: Call) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const input = isRecord(payload.event) ? payload.event : {}
  const isDraft = readText(payload, 'eventType') === 'draft'
  const isPublication = payload.isDraft === true && Boolean(input.eventId)
  const before = isPublication ? requireEditableEvent(input, call).event : null
  // Another host has already published the draft, so this updates the event.
  if (before && !before.isDraft) {
    updateEvent({eventId: input.eventId, updates: withoutNotification(input)}, call)
    return before.eventId
  }
  const groupId = readText(input, 'communityId') && readId(input, 'communityId')
  const communityId = before ? before.communityId : groupId
  if (before) requireCanPublish(call, before)
  else if (communityId && !canCreateEvents(database, communityId, userId)) {
    throw new FunctionError('permission-denied', 'Only for users who can create events')
  }
  const eventId = before?.eventId ?? newId()
  const changes = mergeIntoRecord(readChanges(input), call.baseValues, before ?? {})
  const written = mergeCollaborators(
    {
      ...before,
      ...changes,
      communityId,
      createdAt: Date.now(),
      eventId,
      hostUserIds: changes.hostUserIds ?? before?.hostUserIds ?? {[userId]: true},
      isDraft: isDraft || undefined,
      ownerId: before?.ownerId ?? userId,
      source: 'app',
    },
    before,
  )
  const event = removeFormerHosts(database, written, userId)
  validateEvent(call, event, before)
  enforceAddedHostsLimit(call, event, before)
  saveEvent(database, eventId, event)
  if (!isDraft) notifyAboutSavedEvent(call, event, before, readText(input, 'notificationMode'))
  return eventId
}

/**
 * Older apps change the times without sending `regularTimes`, which moves all following dates of a recurring
 * event too.
 */
function keepsRegularTimes(event: EventRecord, before: EventRecord, changes: EventRecord) {
  if (!event.recurrenceInterval) return false
  const hasNewTimes = (['timestamp', 'timestampEnd', 'timezone'] as const).some(
    field => event[field] !== before[field],
  )
  return 'regularTimes' in changes || !hasNewTimes
}

/** Updates only the given fields, so that a co-host's changes to other fields are kept. */
function updateEvent(payload: Payload, call: Call) {
  const {event, eventId} = requireEditableEvent(payload, call)
  requireUncanceled(event)
  const updates = isRecord(payload.updates) ? payload.updates : {}
  const changes = mergeIntoRecord(readChanges(updates), call.baseValues, event)
  const isEdited = Object.keys(changes).some(
    field =>
      !isDeepStrictEqual(changes[field as keyof EventRecord], event[field as keyof EventRecord]),
  )
  const {database} = call.world
  const isJapanese = readText(call.app, 'locale').startsWith('ja')
  const {changes: attendeeChanges, event: changed} = preserveTickets(
    database,
    mergeCollaborators({...event, ...changes, eventId}, event),
    event,
    isJapanese ? '参加' : 'Going',
  )
  validateEvent(call, changed, event)
  requireSameCurrency(database, changed, event)
  enforceAddedHostsLimit(call, changed, event)
  const {userId} = requirePerson(call)
  const saved = {
    ...changed,
    lastUpdateTimestamp: Date.now(),
    lastUpdateUserId: userId,
    regularPlace: changed.recurrenceInterval ? changed.regularPlace : undefined,
    regularTimes: keepsRegularTimes(changed, event, changes) ? changed.regularTimes : undefined,
  }
  saveEvent(database, eventId, saved, attendeeChanges)
  if (!event.isDraft) {
    updateCheckIns(database, saved, event)
    if (isEdited) postEventUpdate(database, eventId, userId)
    notifyAboutSavedEvent(call, saved, event, readText(updates, 'notificationMode'))
  }
  return null
}

const withoutNotification = (updates: unknown) => ({...Object(updates), notificationMode: ''})

/**
 * For a form that was edited after a lost response: adds the values saved by the first attempt to the base
 * values, so that they don't count as another user's changes.
 */
function withFirstAttemptAsBase(call: Call, eventId: string, previousInput: unknown): Call {
  const event: Payload = {...readEvent(call.world.database, eventId)}
  const saved = Object.entries({...Object(previousInput)}).filter(([field, value]) =>
    isUnchanged(value, event[field]),
  )
  return {
    ...call,
    baseValues: {
      ...Object(previousInput),
      ...Object(call.baseValues),
      ...Object.fromEntries(saved),
    },
  }
}

/** Notifies members once per form, even if the form is edited and sent again after a lost response. */
export const updateEventOnce = (payload: Payload, call: Call) =>
  createOnceOrAmend(payload, call, {
    amend: (_, previousInput) =>
      void updateEvent(
        {...payload, updates: withoutNotification(payload.updates)},
        withFirstAttemptAsBase(call, readId(payload, 'eventId'), previousInput.updates),
      ),
    run: () => updateEvent(payload, call),
  })

/** The retry may publish the event although the first attempt saved it as a draft. */
const createEventOnce = (payload: Payload, call: Call) =>
  createOnceOrAmend(payload, call, {
    amend: (eventId, previousInput) => {
      if (!eventId || !readEvent(call.world.database, eventId)) return
      const event = {...Object(payload.event), eventId}
      createEvent(
        {...payload, event, isDraft: true},
        withFirstAttemptAsBase(call, eventId, previousInput.event),
      )
    },
    run: () => createEvent(payload, call),
  })

export const eventEditingFunctions = {
  'events-createEvent': createEventOnce,

  'events-deleteDraftEvent': (payload, call) => {
    const {database} = call.world
    // A repeated call: the draft is already deleted.
    if (!readEvent(database, readId(payload, 'eventId'))) return null
    const {event, eventId} = requireEditableEvent(payload, call)
    if (!event.isDraft) throw failedPrecondition('The event is already published')
    saveEvent(database, eventId, null)
    return null
  },
} satisfies Callables
