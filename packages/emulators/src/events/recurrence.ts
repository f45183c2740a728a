import type {Database} from '../database/Database.ts'
import {newId} from '../signIn/Accounts.ts'
import {addWeeks} from './clock.ts'
import {eventEnd, readAllEvents, withoutFlyers} from './eventRecords.ts'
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

function nextOccurrence(event: EventRecord, now: number): EventRecord {
  const {recurrenceInterval = 1, timestamp = 0, timestampEnd, timezone = ''} = event
  const length = timestampEnd ? timestampEnd - timestamp : 0
  let start = timestamp
  for (let weeks = recurrenceInterval; start <= now; weeks += recurrenceInterval) {
    start = addWeeks(timestamp, weeks, timezone)
  }
  return {
    ...event,
    ...ofOneTime,
    createdAt: now,
    timestamp: start,
    timestampEnd: length ? start + length : undefined,
  }
}

/**
 * Gives each recurring event that has ended its next occurrence, with nobody but the hosts. The
 * recurrence moves on to it, so that no later run makes a second one.
 */
export function repeatEndedEvents(database: Database, now = Date.now()) {
  for (const {event, eventId} of readAllEvents(database)) {
    const isWeekly = (event.recurrenceInterval ?? 0) > 0 && event.recurrenceUnits === 'weeks'
    if (!isWeekly || event.canceled || event.isDraft || eventEnd(event) > now) continue
    saveEvent(database, newId(), nextOccurrence(event, now))
    saveEvent(database, eventId, {
      ...event,
      recurrenceInterval: undefined,
      recurrenceUnits: undefined,
    })
  }
}
