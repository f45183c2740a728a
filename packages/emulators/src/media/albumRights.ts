import type {Database} from '../database/Database.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {canEditEvent, isEventFor, isMemberOrAttendee} from '../events/eventRights.ts'
import type {Person} from '../signIn/Accounts.ts'

/** Users who can see an event's album can also add to it. */
export function canSeeAlbum(
  database: Database,
  eventId: string,
  event: EventRecord,
  person: Person | null,
) {
  if (canEditEvent(database, event, person)) return true
  if (event.isDraft || !person || person.isAnonymous) return false
  // Personal events have no members: invited and interested users see the album too.
  const isAllowed = event.communityId ? isMemberOrAttendee : isEventFor
  return isAllowed(database, eventId, event, person.userId)
}
