import type {Database} from '../database/Database.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {canEditEvent, isMemberOrAttendee} from '../events/eventRights.ts'
import type {Person} from '../signIn/Accounts.ts'

/** Users who can see an event's album can also add to it. */
export function canSeeAlbum(
  database: Database,
  eventId: string,
  event: EventRecord,
  person: Person | null,
) {
  if (canEditEvent(database, event, person)) return true
  if (event.isDraft) return false
  return (
    person !== null &&
    !person.isAnonymous &&
    isMemberOrAttendee(database, eventId, event, person.userId)
  )
}
