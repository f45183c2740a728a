import {Temporal} from 'temporal-polyfill'
import {reopenRegistrationTypes} from '../../../components/src/model/events/rules/reopenRegistrationTypes.ts'
import type {Database} from '../database/Database.ts'
import {WEEK} from '../durations.ts'
import {newId} from '../ids.ts'
import {toTimestamp, toPlainDateTime} from './clock.ts'
import {hasEnded, readAllEvents, readEvent, withoutFlyers} from './eventRecords.ts'
import type {ChosenTimes, EventRecord} from './eventRecords.ts'
import {saveEvent} from './saveEvent.ts'

/** Fields that are not copied to the next occurrence. */
const occurrenceFields = {
  canceled: undefined,
  duplicateFromEventId: undefined,
  notificationMode: undefined,
  ...withoutFlyers,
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
 * Start and end keep their local times: when clocks change during an event, it gets longer or shorter. An
 * event that would start in a skipped hour starts an hour later, and ends as much later.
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

function nextOccurrence(event: EventRecord, now: number): EventRecord {
  const {recurrenceInterval = 1, timezone = ''} = event
  const {chosenTimes, weeks} = findChosenTimes(event)
  // Jumps close to the next date, so that old events need as few steps as recent ones.
  const passed = now - findTimesAfter(chosenTimes, weeks, timezone).timestamp
  const rounds = Math.max(1, Math.floor(passed / (recurrenceInterval * WEEK)))
  let next = weeks + rounds * recurrenceInterval
  while (findTimesAfter(chosenTimes, next, timezone).timestamp <= now) next += recurrenceInterval
  return {
    ...event,
    ...occurrenceFields,
    ...findTimesAfter(chosenTimes, next, timezone),
    chosenTimes,
    createdAt: now,
    registrationTypes: event.registrationTypes && reopenRegistrationTypes(event.registrationTypes),
  }
}

/** Where the id of an event's next occurrence is stored. */
const repetitionPath = (eventId: string) => `eventRepetitions/${eventId}`

/**
 * Creates the next occurrence of recurring events that have ended, with only the hosts registered. The
 * recurrence settings move to it, so that no event is repeated twice. If a host turns them on again for the
 * ended event, the existing next occurrence gets them. Events beyond `maxEvents` wait for the next run.
 */
export function repeatEndedEvents(database: Database, now = Date.now(), maxEvents = Infinity) {
  let remaining = maxEvents
  for (const {event, eventId} of readAllEvents(database)) {
    const {recurrenceInterval = 0, recurrenceUnits} = event
    const isWeekly = recurrenceInterval > 0 && recurrenceUnits === 'weeks'
    if (!isWeekly || event.canceled || event.isDraft || !hasEnded(event, now)) continue
    if (remaining === 0) return
    remaining -= 1
    const knownId = database.read<string>(repetitionPath(eventId))
    const known = knownId ? readEvent(database, knownId) : null
    if (knownId && known && !known.canceled) {
      saveEvent(database, knownId, {...known, recurrenceInterval, recurrenceUnits})
    } else {
      const nextId = newId()
      saveEvent(database, nextId, nextOccurrence(event, now))
      database.write({[repetitionPath(eventId)]: nextId})
    }
    saveEvent(database, eventId, {
      ...event,
      recurrenceInterval: undefined,
      recurrenceUnits: undefined,
    })
  }
}
