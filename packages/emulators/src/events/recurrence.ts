import type {Database} from '../database/Database.ts'
import {newId} from '../ids.ts'
import {addWeeks} from './clock.ts'
import {eventEnd, readAllEvents, readEvent, withoutFlyers} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {saveEvent} from './saveEvent.ts'

/** What belongs to one occurrence alone. */
const ofOneTime = {
  canceled: undefined,
  duplicateFromEventId: undefined,
  notificationMode: undefined,
  ...withoutFlyers,
  sendNotificationTimestamp: undefined,
}

/**
 * Who closes all ways to register closes one date: the next one begins open. One way that is closed
 * among others is no longer offered.
 */
const reopen = (types: EventRecord['registrationTypes']) =>
  types && Object.values(types).every(({closed}) => closed)
    ? Object.fromEntries(Object.entries(types).map(([id, type]) => [id, {...type, closed: false}]))
    : types

function nextOccurrence(event: EventRecord, now: number): EventRecord {
  const {recurrenceInterval = 1, timestamp = 0, timestampEnd, timezone = ''} = event
  let weeks = recurrenceInterval
  const later = (time: number) => addWeeks(time, weeks, timezone)
  while (later(timestamp) <= now) weeks += recurrenceInterval
  return {
    ...event,
    ...ofOneTime,
    createdAt: now,
    registrationTypes: reopen(event.registrationTypes),
    timestamp: later(timestamp),
    // By the clock too: in the night when it is changed, the event gets longer or shorter.
    timestampEnd: timestampEnd && later(timestampEnd),
  }
}

/** Which event repeats another one. */
const repetitionPath = (eventId: string) => `eventRepetitions/${eventId}`

/**
 * Gives each recurring event that has ended its next occurrence, with nobody but the hosts. The
 * recurrence moves on to it, so that no later run makes a second one; also when a host turns it on once
 * more where it was.
 */
export function repeatEndedEvents(database: Database, now = Date.now()) {
  for (const {event, eventId} of readAllEvents(database)) {
    const {recurrenceInterval = 0, recurrenceUnits} = event
    const isWeekly = recurrenceInterval > 0 && recurrenceUnits === 'weeks'
    if (!isWeekly || event.canceled || event.isDraft || eventEnd(event) > now) continue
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
