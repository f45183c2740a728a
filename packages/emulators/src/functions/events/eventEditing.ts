import {isDeepStrictEqual} from 'node:util'
import {mergeIntoRecord, isUnchanged} from '../../threeWayMerge.ts'
import {listActiveParticipants} from '../../chat/unansweredChats.ts'
import {postEventUpdate} from '../../chat/eventUpdates.ts'
import {isFlag, isListOf, isNumber, isRecord, isText} from '../../checks.ts'
import type {Check} from '../../checks.ts'
import type {Database} from '../../database/Database.ts'
import {DAY} from '../../durations.ts'
import {isZone} from '../../events/clock.ts'
import {eventEnd, hasEnded, hostIds, readAttendance, readEvent} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {isForRoles} from '../../events/eventRights.ts'
import {preserveTickets} from '../../events/preserveTickets.ts'
import {isMoved} from '../../events/moves.ts'
import {listTypes, listWaiting} from '../../events/places.ts'
import type {ListedType} from '../../events/places.ts'
import {saveEvent} from '../../events/saveEvent.ts'
import {
  listNewHosts,
  newEventBy,
  notifyInvitedGroups,
  notifyNewHosts,
  notifyOfEvent,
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
import {isAcquainted} from '../../records/contactRights.ts'
import {isGroupInactive} from '../../records/inactiveGroups.ts'
import {readId, readText, refuseUnknown, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireRoles} from '../groups/requireRoles.ts'
import {createOnceOrAmend} from '../idempotency.ts'
import {countAdded, requireEditableEvent, requireUncanceled} from './requireEvent.ts'

const isCount: Check = value => isNumber(value) && Number(value) >= 0
const isWhole: Check = value => Number.isInteger(value) && isCount(value)
/** Years have four digits: what is counted on from a time is on every calendar too. */
const lastTime = Date.UTC(9999, 11, 31)
const isTime: Check = value => isWhole(value) && Number(value) <= lastTime
const orNone =
  (check: Check): Check =>
  value =>
    value === undefined || value === null || check(value)

const isTicket: Check = value =>
  isRecord(value) &&
  [value.cap, value.order, value.priceInCents].every(orNone(isCount)) &&
  [value.currency, value.description, value.name].every(orNone(isText)) &&
  orNone(isListOf(orNone(isCount)))(value.guestSettings)

/** The app tells these too, and the back end knows them better. */
const told = {
  communityId: isText,
  createdAt: isTime,
  eventId: isText,
  lastUpdateTimestamp: isTime,
  lastUpdateUserId: isText,
  notificationMode: isText,
  ownerId: isText,
  sendNotificationTimestamp: isTime,
  source: isText,
} satisfies Partial<Record<keyof EventRecord, Check>>

/** Written by other ways than the editor's. */
type OwnField =
  | 'canceled'
  | 'chosenTimes'
  | 'isDraft'
  | 'promotionImage'
  | 'promotionImageVertical'
  | 'promotionMediaStatus'
  | 'promotionVideo'
  | 'schemaVersion'

type HostField = Exclude<keyof EventRecord, OwnField | keyof typeof told>

/** What hosts write, and how. */
const editable: Readonly<Record<HostField, Check>> = {
  absorbFees: isFlag,
  attendanceCapacity: isCount,
  attendeeQuestions: isText,
  billingCutoffHours: isNumber,
  canRegisterInterested: isFlag,
  canRegisterNotGoing: isFlag,
  collaborators: isListOf(isRecord),
  currency: isText,
  duplicateFromEventId: isText,
  hostUserIds: isListOf(isFlag),
  image: isText,
  isVisibleToPublic: isFlag,
  location: isText,
  locationData: isRecord,
  minCodeVersion: isNumber,
  name: isText,
  notes: isText,
  priceInCents: isCount,
  priorityAccess: value =>
    isRecord(value) && orNone(isFlag)(value.enabled) && orNone(isWhole)(value.durationInDays),
  recurrenceInterval: value => isWhole(value) && Number(value) <= 520,
  recurrenceUnits: isText,
  registrationTypes: isListOf(isTicket),
  requiresCommunitySignUp: isFlag,
  roleIds: isListOf(isFlag),
  timestamp: isTime,
  timestampEnd: isTime,
  // Screens can't tell the time in a zone that there isn't.
  timezone: value => value === '' || (isText(value) && isZone(value)),
  video: isText,
}

/** Null takes a field away. */
function readChanges(given: unknown): EventRecord {
  const record = isRecord(given) ? given : {}
  refuseUnknown(record, {...editable, ...told})
  const changes = Object.entries(editable).filter(([field]) => field in record)
  const broken = changes.find(([field, check]) => !orNone(check)(record[field]))
  if (broken) {
    const [field] = broken
    throw new FunctionError('invalid-argument', `No event has such a ${field}`, {field})
  }
  return Object.fromEntries(changes.map(([field]) => [field, record[field] ?? undefined]))
}

const listPrices = ({priceInCents = 0, registrationTypes = {}}: EventRecord) => [
  priceInCents,
  ...Object.values(registrationTypes).flatMap(type => [
    type.priceInCents ?? 0,
    type.guestSettings?.priceInCents ?? 0,
  ]),
]

const listCurrencies = ({currency, registrationTypes = {}}: EventRecord) => [
  currency || 'usd',
  ...Object.values(registrationTypes).map(type => type.currency || currency || 'usd'),
]

const isPrice = (price: unknown, currency: string) =>
  typeof price === 'number' &&
  Number.isInteger(price) &&
  (price === 0 || price >= minimumCharge(currency))

/** Groups that were asked stay asked, and those that agreed stay in; publication asks the others. */
export function keepAnswers(event: EventRecord, before: EventRecord | null): EventRecord {
  const waiting = event.isDraft ? 'new' : 'invited'
  const entries = Object.entries(event.collaborators ?? {}).map(([groupId, entry]) => {
    const known = before?.collaborators?.[groupId]
    const isAsked = known?.status === 'accepted' || known?.status === 'invited'
    // Whoever asked hears of the answer: nobody is put in their place later.
    const {createdBy} = known ?? entry
    return [groupId, {createdBy, status: isAsked ? known.status : waiting}]
  })
  if (entries.length === 0) return {...event, collaborators: undefined}
  const singly = {recurrenceInterval: undefined, recurrenceUnits: undefined}
  // Another group agrees to one date, not to all that follow.
  return {...event, ...singly, collaborators: Object.fromEntries(entries)}
}

const mayHost = (database: Database, {communityId}: EventRecord, userId: string, id: string) =>
  communityId
    ? findMember(database, communityId, id) !== null && !hasBlockBetween(database, userId, id)
    : id === userId || isAcquainted(database, userId, id)

/** A copy brings along the hosts of its event; some may have left since. */
function keepPossibleHosts(database: Database, event: EventRecord, userId: string): EventRecord {
  const source = readEvent(database, event.duplicateFromEventId ?? '')
  if (!source) return event
  const former = hostIds(source)
  const hosts = hostIds(event).filter(
    id => !former.includes(id) || mayHost(database, event, userId, id),
  )
  const known = hosts.length > 0 ? hosts : [userId]
  return {...event, hostUserIds: Object.fromEntries(known.map(id => [id, true]))}
}

const isLongOver = (event: EventRecord) => hasEnded(event, Date.now() - 365 * DAY)

/** Throws for what no event may be. */
export function validateEvent(call: Call, event: EventRecord, before: EventRecord | null) {
  const {database} = call.world
  const {communityId, currency = 'usd', isDraft, name = '', timestamp = 0, timestampEnd} = event
  const prices = listPrices(event)
  // An older event may cost less than can be charged today.
  const knownPrices = before ? listPrices(before) : []
  if (!prices.every(price => knownPrices.includes(price) || isPrice(price, currency))) {
    throw failedPrecondition('A price can’t be charged')
  }
  // What is sold in money that nobody can charge is never paid for.
  const knownCurrencies = before ? listCurrencies(before) : []
  const isSold = prices.some(price => price > 0)
  const canCharge = (code: string) => isChargeable(code) || knownCurrencies.includes(code)
  if (isSold && !listCurrencies(event).every(canCharge)) {
    throw failedPrecondition('There is no such currency')
  }
  const isChanged = (field: keyof EventRecord) =>
    JSON.stringify(event[field]) !== JSON.stringify(before?.[field])
  if (communityId) {
    const profile: {isPrivate?: boolean} | null = readGroup(database, communityId)
    if (profile?.isPrivate && event.isVisibleToPublic && isChanged('isVisibleToPublic')) {
      throw failedPrecondition('A private group has no public events')
    }
    const known = before?.roleIds ?? {}
    const added = Object.entries(event.roleIds ?? {}).flatMap(([id, isChosen]) =>
      isChosen && !known[id] ? id : [],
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
  if (!newPartners.every(isPartner))
    throw failedPrecondition('There is no such group to hold it with')
  const isNewlyAsked = (groupId: string) =>
    event.collaborators?.[groupId]?.status === 'invited' &&
    before?.collaborators?.[groupId]?.status !== 'invited'
  const asked = Object.keys(event.collaborators ?? {}).filter(isNewlyAsked)
  // A draft or a copy may name one that its members have left since.
  if (asked.some(groupId => isGroupInactive(database, groupId))) {
    const reason = {reason: 'partner-resting'}
    throw new FunctionError('failed-precondition', 'Nobody is left to answer', reason)
  }
  // Their members would be asked to what they can't see.
  const isShared = Object.keys(event.collaborators ?? {}).length > 0
  if (isShared && isForRoles(event) && (newPartners.length > 0 || isChanged('roleIds'))) {
    throw failedPrecondition('An event for some roles is held by their group alone')
  }
  const known = hostIds(before ?? {})
  const isPossible = (id: string) => known.includes(id) || mayHost(database, event, userId, id)
  if (!hostIds(event).every(isPossible)) {
    throw failedPrecondition('Hosts are members of the group, or people whom the host knows')
  }
  // Whoever acts has agreed, and so has who talks in the event's chat.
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
    throw failedPrecondition('An event ends after its start')
  // Last week's may be entered afterwards, and what was published long ago can still be edited.
  if (isLongOver(event) && !(before && !before.isDraft && isLongOver(before))) {
    const reason = {reason: 'long-over'}
    throw new FunctionError('failed-precondition', 'This was over more than a year ago', reason)
  }
  const hasAccount =
    !!communityId && database.read(`stripe/communityToAccountMap/${communityId}`) !== null
  const wasPriced = before && !before.isDraft && listPrices(before).some(price => price > 0)
  if (isSold && !hasAccount && !wasPriced) {
    const reason = {reason: 'no-payout-account'}
    throw new FunctionError('failed-precondition', 'Link a bank account first', reason)
  }
}

/** What people agreed to pay would be another sum in other money. */
function requireSameMoney(database: Database, event: EventRecord, before: EventRecord) {
  const types = new Map(listTypes(event).map(type => [type.id, type]))
  const isExchanged = (former: ListedType) => {
    const type = types.get(former.id)
    return type && currencyOf(event, type) !== currencyOf(before, former)
  }
  const exchanged = listTypes(before).filter(isExchanged)
  if (exchanged.some(({id}) => isBeingSold(database, before, id))) {
    const reason = {reason: 'currency-agreed'}
    throw new FunctionError('failed-precondition', 'Somebody has agreed to pay in it', reason)
  }
}

/** Of what was over when it was published nobody has heard: with a day to come it is as new as a draft. */
const asHeardOf = (before: EventRecord | null) =>
  before && (before.createdAt ?? 0) > eventEnd(before) ? {...before, isDraft: true} : before

/**
 * Those who get a place by the change, or lose it, have heard so: what else is new would take its place
 * among their news. Only another time or place they have to know as well.
 */
function listReseated(database: Database, event: EventRecord, before: EventRecord) {
  if (isMoved(event, before)) return new Set<string>()
  const attendance = readAttendance(database, event.eventId ?? '')
  const waited = new Set(listWaiting(before, attendance))
  return waited.symmetricDifference(new Set(listWaiting(event, attendance)))
}

/**
 * Tells whoever hosts it from now on, the groups that are asked to, and whom the host chose. Nobody hears
 * of what was over already; those who expect it to come learn that it doesn't.
 */
export const notifyAboutSavedEvent = (
  call: Call,
  event: EventRecord,
  saved: EventRecord | null,
  mode: string,
) => {
  const {userId} = requirePerson(call)
  const before = asHeardOf(saved)
  const isNew = !before || before.isDraft === true
  if (hasEnded(event) && (isNew || hasEnded(before))) return
  notifyInvitedGroups(call.world, event, before, userId)
  const newHostIds = listNewHosts(event, before, userId)
  notifyNewHosts(call.world, event, before, userId)
  const reseated = isNew ? new Set<string>() : listReseated(call.world.database, event, before)
  const isLoud = mode !== '' && mode !== 'silent'
  // The event is saved all the same: its members' phones ring no more for today.
  const isSpent = isLoud && !call.world.rateLimiter.consume('groupNews', userId)
  const author = displayName(readSettings(call.world.database, userId))
  notifyOfEvent(call.world, event, isSpent ? 'silent' : mode, {
    before: isNew ? undefined : before,
    body: isNew ? newEventBy(author) : ['This event was changed', 'イベントの内容が変更されました'],
    corrections: isNew ? undefined : correctReminders(call.world, event, before),
    isFor: id => !newHostIds.includes(id) && !reseated.has(id),
    isMoved: !isNew && isMoved(event, before),
    isNew,
    senderId: userId,
    type: isNew ? 'Event_NewEvent' : 'Event_Changed',
  })
}

function countHosts(call: Call, event: EventRecord, before: EventRecord | null) {
  const known = [requirePerson(call).userId, ...hostIds(before ?? {})]
  const added = hostIds(event).filter(id => !known.includes(id))
  countAdded(call, event, added)
}

const mayPlan = (database: Database, groupId: string, userId: string) => {
  const granted = readPermissions(database, groupId, userId)
  return Boolean(granted.admin || (granted.eventsCreate && isAdmitted(database, groupId, userId)))
}

/** Hosts publish what somebody began who may plan events, and who still may. */
export function requirePlanner(call: Call, {communityId = '', ownerId = ''}: EventRecord) {
  const {claims, userId} = requirePerson(call)
  const {database} = call.world
  const may =
    [userId, ownerId].some(id => mayPlan(database, communityId, id)) ||
    readPermissions(database, communityId, userId).eventsWrite
  if (communityId && !may && claims.admin !== true) {
    throw new FunctionError('permission-denied', 'Only for those who may plan events')
  }
}

/** Answers the event's id; a draft that is published keeps its own. */
function createEvent(payload: Payload, call: Call) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const given = isRecord(payload.event) ? payload.event : {}
  const isDraft = readText(payload, 'eventType') === 'draft'
  const isPublication = payload.isDraft === true && Boolean(given.eventId)
  const before = isPublication ? requireEditableEvent(given, call).event : null
  // Somebody else has published it, without what was typed here.
  if (before && !before.isDraft) {
    updateEvent({eventId: given.eventId, updates: silently(given)}, call)
    return before.eventId
  }
  const groupId = readText(given, 'communityId') && readId(given, 'communityId')
  const communityId = before ? before.communityId : groupId
  if (before) requirePlanner(call, before)
  else if (communityId && !mayPlan(database, communityId, userId)) {
    throw new FunctionError('permission-denied', 'Only for those who may plan events')
  }
  const eventId = before?.eventId ?? newId()
  const changes = mergeIntoRecord(readChanges(given), call.asRead, before ?? {})
  const written = keepAnswers(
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
  const event = keepPossibleHosts(database, written, userId)
  validateEvent(call, event, before)
  countHosts(call, event, before)
  saveEvent(database, eventId, event)
  if (!isDraft) notifyAboutSavedEvent(call, event, before, readText(given, 'notificationMode'))
  return eventId
}

/** Changes the named fields alone: what a co-host wrote into others stays. */
function updateEvent(payload: Payload, call: Call) {
  const {event, eventId} = requireEditableEvent(payload, call)
  requireUncanceled(event)
  const updates = isRecord(payload.updates) ? payload.updates : {}
  const changes = mergeIntoRecord(readChanges(updates), call.asRead, event)
  const isEdited = Object.keys(changes).some(
    field =>
      !isDeepStrictEqual(changes[field as keyof EventRecord], event[field as keyof EventRecord]),
  )
  const {database} = call.world
  const isJapanese = readText(call.app, 'locale').startsWith('ja')
  const {changes: ofHolders, event: changed} = preserveTickets(
    database,
    keepAnswers({...event, ...changes, eventId}, event),
    event,
    isJapanese ? '参加' : 'Going',
  )
  validateEvent(call, changed, event)
  requireSameMoney(database, changed, event)
  countHosts(call, changed, event)
  const {userId} = requirePerson(call)
  const stamp = {lastUpdateTimestamp: Date.now(), lastUpdateUserId: userId}
  saveEvent(database, eventId, {...changed, ...stamp}, ofHolders)
  if (!event.isDraft) {
    if (isEdited) postEventUpdate(database, eventId, userId)
    notifyAboutSavedEvent(call, changed, event, readText(updates, 'notificationMode'))
  }
  return null
}

const silently = (updates: unknown) => ({...Object(updates), notificationMode: ''})

/** For what was typed on after a lost answer: what the first try saved was read by its writer. */
function afterFirstTry(call: Call, eventId: string, asked: unknown): Call {
  const event: Payload = {...readEvent(call.world.database, eventId)}
  const saved = Object.entries({...Object(asked)}).filter(([field, value]) =>
    isUnchanged(value, event[field]),
  )
  return {
    ...call,
    asRead: {...Object(asked), ...Object(call.asRead), ...Object.fromEntries(saved)},
  }
}

/** Members are told once of what one form changes, also when it was typed on after a lost answer. */
export const updateEventOnce = (payload: Payload, call: Call) =>
  createOnceOrAmend(payload, call, {
    amend: (_, asked) =>
      void updateEvent(
        {...payload, updates: silently(payload.updates)},
        afterFirstTry(call, readId(payload, 'eventId'), asked.updates),
      ),
    run: () => updateEvent(payload, call),
  })

/** At the second try it may be published, though it was to be a draft. */
const createEventOnce = (payload: Payload, call: Call) =>
  createOnceOrAmend(payload, call, {
    amend: (eventId, asked) => {
      if (!eventId || !readEvent(call.world.database, eventId)) return
      const event = {...Object(payload.event), eventId}
      createEvent({...payload, event, isDraft: true}, afterFirstTry(call, eventId, asked.event))
    },
    run: () => createEvent(payload, call),
  })

export const eventEditingFunctions = {
  'events-createEvent': createEventOnce,

  'events-deleteDraftEvent': (payload, call) => {
    const {database} = call.world
    // Asked again, it is gone already.
    if (!readEvent(database, readId(payload, 'eventId'))) return null
    const {event, eventId} = requireEditableEvent(payload, call)
    if (!event.isDraft) throw failedPrecondition('This event is published')
    saveEvent(database, eventId, null)
    return null
  },
} satisfies Callables
