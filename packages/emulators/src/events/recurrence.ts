import {Temporal} from 'temporal-polyfill'
import {reopenRegistrationTypes} from '../../../components/src/model/events/rules/reopenRegistrationTypes.ts'
import type {Database} from '../database/Database.ts'
import {WEEK} from '../durations.ts'
import {newId} from '../ids.ts'
import {toTimestamp, toPlainDateTime} from './clock.ts'
import {hasEnded, readAllEvents, readEvent, withoutFlyers} from './eventRecords.ts'
import type {ChosenTimes, EventRecord} from './eventRecords.ts'
import {saveEvent} from './saveEvent.ts'

/** What belongs to one occurrence alone. */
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
  // In the night that has an hour twice, the clock may show less at the end than at the start.
  return {length: length > 0 ? length : timestampEnd - timestamp, start: start.toString()}
}

/**
 * Both ends go by the clock: in the night when it is changed, an event gets longer or shorter. One that
 * would start in the hour left out starts an hour later, and ends as much later.
 */
const findTimesAfter = ({length, start}: ChosenTimes, weeks: number, zone: string) => {
  const timestamp = toTimestamp(Temporal.PlainDateTime.from(start).add({weeks}), zone)
  if (length === undefined) return {timestamp, timestampEnd: undefined}
  const end = toPlainDateTime(timestamp, zone).add({milliseconds: length})
  return {timestamp, timestampEnd: toTimestamp(end, zone)}
}

/** What was chosen for all dates, unless a host has given this one other times since. */
function findChosenTimes(event: EventRecord) {
  const {chosenTimes, timestamp = 0, timestampEnd, timezone = ''} = event
  if (chosenTimes) {
    const first = findTimesAfter(chosenTimes, 0, timezone)
    const weeks = Math.round((timestamp - first.timestamp) / WEEK)
    const made = findTimesAfter(chosenTimes, weeks, timezone)
    if (made.timestamp === timestamp && made.timestampEnd === timestampEnd) {
      return {chosenTimes, weeks}
    }
  }
  return {chosenTimes: readTimes(event), weeks: 0}
}

function nextOccurrence(event: EventRecord, now: number): EventRecord {
  const {recurrenceInterval = 1, timezone = ''} = event
  const {chosenTimes, weeks} = findChosenTimes(event)
  // An event of long ago costs no more than one of last week: the loop corrects for changed clocks alone.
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

/** Which event repeats another one. */
const repetitionPath = (eventId: string) => `eventRepetitions/${eventId}`

/**
 * Gives each recurring event that has ended its next occurrence, with nobody but the hosts. The
 * recurrence moves on to it, so that no later run makes a second one; also when a host turns it on once
 * more where it was. With `most`, the others wait for the next run.
 */
export function repeatEndedEvents(database: Database, now = Date.now(), most = Infinity) {
  let remaining = most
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
