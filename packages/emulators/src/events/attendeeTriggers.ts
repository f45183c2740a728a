import type {Database, Path} from '../database/Database.ts'
import {publicSettingFields} from '../records/people.ts'
import type {DatabaseTrigger} from '../World.ts'
import {readAllEvents, readAnswer} from './eventRecords.ts'
import {attendeeFields} from './saveEvent.ts'

function deleteNotesOfRemovedAnswers(database: Database, paths: readonly Path[]) {
  const orphanedNotes = paths
    .filter(path => path[0] === 'eventAttendance' && (path.length === 3 || path.length === 4))
    .filter(path => database.get(path) === null)
    .map(([, , ...ids]) => `eventNotes/${ids.join('/')}`)
    .filter(path => database.read(path) !== null)
  if (orphanedNotes.length > 0)
    database.write(Object.fromEntries(orphanedNotes.map(path => [path, null])))
}

/**
 * Updates the copies of a user's name and photo in their RSVPs, and deletes the notes of withdrawn RSVPs.
 */
export const onAttendeesChanged: DatabaseTrigger = ({database}, paths) => {
  deleteNotesOfRemovedAnswers(database, paths)
  const people = new Set<string>()
  for (const [area, id, field] of paths) {
    if (area === 'userSettings' && id && (!field || publicSettingFields.has(field))) people.add(id)
  }
  const changes: Record<string, unknown> = {}
  for (const userId of people) {
    for (const {eventId} of readAllEvents(database)) {
      const answer = readAnswer(database, eventId, userId)
      if (!answer) continue
      changes[`eventAttendance/v2/${eventId}/${userId}`] = {
        ...answer,
        ...attendeeFields(database, userId),
        lastUpdatedAt: Date.now(),
      }
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}
