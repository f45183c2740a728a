import type {Database} from '../database/Database.ts'
import {readAnswer} from '../events/eventRecords.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {canEditEvent, isEventFor} from '../events/eventRights.ts'
import type {Person} from '../signIn/Accounts.ts'

/** Whoever sees an event's album may add to it. */
export function canSeeAlbum(
  database: Database,
  eventId: string,
  event: EventRecord,
  person: Person | null,
) {
  if (canEditEvent(database, event, person)) return true
  if (!person || person.isAnonymous) return false
  const {userId} = person
  return (
    isEventFor(database, eventId, event, userId) ||
    readAnswer(database, eventId, userId)?.going === 'yes'
  )
}
