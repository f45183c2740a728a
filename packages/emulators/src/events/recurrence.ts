import {Temporal} from 'temporal-polyfill'
import {reopenRegistrationTypes} from '../../../components/src/model/events/rules/reopenRegistrationTypes.ts'
import type {Database} from '../database/Database.ts'
import {WEEK} from '../durations.ts'
import {newId} from '../ids.ts'
import {localTime, toTimestamp, toPlainDateTime} from './localTime.ts'
import {hasEnded, readAllEvents, readEvent, withoutFlyers} from './eventRecords.ts'
import type {ChosenTimes, EventRecord} from './eventRecords.ts'
import {saveEvent} from './saveEvent.ts'

/** Removes the fields that don't apply to the next occurrence when spread into an event. */
const withoutOccurrenceFields = {
  canceled: undefined,
  duplicateFromEventId: undefined,
  notificationMode: undefined,
  ...withoutFlyers,
  regularPlace: undefined,
  regularTimes: undefined,
  sendNotificationTimestamp: undefined,
}

const readTimes = ({timestamp = 0, timestampEnd, timezone = ''}: EventRecord): ChosenTimes => {
  const start = toPlainDateTime(timestamp, timezone)
  if (!timestampEnd) return {start: start.toString()}
  const length = start.until(toPlainDateTime(timestampEnd, timezone)).total('milliseconds')
  // When clocks go back, the local end time may be earlier than the local start time.
  return {length: length > 0 ? length : timestampEnd - timestamp, start: start.toString()}
}

/**
 * The times of the occurrence a number of weeks after the first one. Start and end keep their local times, so
 * an event during which the clocks change gets longer or shorter. If daylight saving time skips the local
 * start time, both are an hour later.
 */
const findTimesAfter = ({length, start}: ChosenTimes, weeks: number, zone: string) => {
  const timestamp = toTimestamp(Temporal.PlainDateTime.from(start).add({weeks}), zone)
  if (length === undefined) return {timestamp, timestampEnd: undefined}
  const end = toPlainDateTime(timestamp, zone).add({milliseconds: length})
  return {timestamp, timestampEnd: toTimestamp(end, zone)}
}

/** The times that were chosen for the whole series, or the event's own times if a host has changed them. */
function findChosenTimes(event: EventRecord) {
  const {chosenTimes, timestamp = 0, timestampEnd, timezone = ''} = event
  if (chosenTimes) {
    const first = findTimesAfter(chosenTimes, 0, timezone)
    const weeks = Math.round((timestamp - first.timestamp) / WEEK)
    const expected = findTimesAfter(chosenTimes, weeks, timezone)
    if (expected.timestamp === timestamp && expected.timestampEnd === timestampEnd) {
      return {chosenTimes, weeks}
    }
  }
  return {chosenTimes: readTimes(event), weeks: 0}
}

/** Returns the first occurrence that starts after the given time. */
function nextOccurrence(event: EventRecord, time: number): EventRecord {
  const {recurrenceInterval = 1, regularPlace, regularTimes, timestamp = 0} = event
  const regular = regularTimes ? {...event, timestampEnd: undefined, ...regularTimes} : event
  const {timezone = ''} = regular
  const {chosenTimes, weeks} = findChosenTimes(regular)
  // A host may have moved this date to the day of a later one, which is skipped then.
  const nextDay = localTime(timestamp, timezone).startOfDay().add({days: 1}).epochMilliseconds
  const earliest = Math.max(time + 1, nextDay)
  // Jumps close to the next date, so that old events need as few steps as recent ones.
  const passed = earliest - findTimesAfter(chosenTimes, weeks, timezone).timestamp
  const rounds = Math.max(1, Math.floor(passed / (recurrenceInterval * WEEK)))
  let next = weeks + rounds * recurrenceInterval
  while (findTimesAfter(chosenTimes, next, timezone).timestamp < earliest)
    next += recurrenceInterval
  return {
    ...event,
    ...withoutOccurrenceFields,
    ...(regularPlace && {
      location: undefined,
      locationData: undefined,
      video: undefined,
      ...regularPlace,
    }),
    ...findTimesAfter(chosenTimes, next, timezone),
    chosenTimes,
    registrationTypes: event.registrationTypes && reopenRegistrationTypes(event.registrationTypes),
    timezone: regular.timezone,
  }
}

/** Where the id of an event's next occurrence is stored. */
const repetitionPath = (eventId: string) => `eventRepetitions/${eventId}`

/**
 * Creates the next occurrence of recurring events that have ended, with only the hosts registered. The
 * recurrence settings move to the new event, so that the ended one isn't repeated again. If a host turns on
 * the recurrence again for an ended event, its existing next occurrence becomes recurring instead. Events
 * beyond `maxEvents` wait for the next run.
 */
export function repeatEndedEvents(database: Database, now = Date.now(), maxEvents = Infinity) {
  let remaining = maxEvents
  for (const {event, eventId} of readAllEvents(database)) {
    const {recurrenceInterval = 0, recurrenceUnits} = event
    const isWeekly = recurrenceInterval > 0 && recurrenceUnits === 'weeks'
    if (!isWeekly || event.canceled || event.isDraft || !hasEnded(event, now)) continue
    if (remaining === 0) return
    remaining -= 1
    const existingId = database.read<string>(repetitionPath(eventId))
    const existing = existingId ? readEvent(database, existingId) : null
    if (existingId && existing && !existing.canceled) {
      saveEvent(database, existingId, {...existing, recurrenceInterval, recurrenceUnits})
    } else {
      const nextId = newId()
      // A canceled date isn't created again.
      const next = nextOccurrence(event, Math.max(now, existing?.timestamp ?? 0))
      saveEvent(database, nextId, {...next, createdAt: now})
      database.write({[repetitionPath(eventId)]: nextId})
    }
    saveEvent(database, eventId, {
      ...event,
      recurrenceInterval: undefined,
      recurrenceUnits: undefined,
    })
  }
}
