import type {FollowUp} from '../World.ts'
import {personalFields} from '../records/people.ts'
import {readAllEvents, readAnswer} from './eventRecords.ts'
import {attendeeFields} from './saveEvent.ts'

/** The answers to events repeat names and photos. */
export const followAttendees: FollowUp = ({database}, paths) => {
  const people = new Set<string>()
  for (const [area, id, field] of paths) {
    if (area === 'userSettings' && id && (!field || personalFields.has(field))) people.add(id)
  }
  const changes: Record<string, unknown> = {}
  for (const userId of people) {
    for (const {eventId} of readAllEvents(database)) {
      const answer = readAnswer(database, eventId, userId)
      if (!answer) continue
      const repeated = attendeeFields(database, userId)
      changes[`eventAttendance/v2/${eventId}/${userId}`] = {
        ...answer,
        ...repeated,
        lastUpdatedAt: Date.now(),
      }
    }
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}
