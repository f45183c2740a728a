import type {Database} from '../database/Database.ts'
import type {EventRecord} from './eventRecords.ts'

const notePath = (eventId: string, userId: string) => `eventNotes/${eventId}/${userId}`

export const findNote = (database: Database, eventId: string, userId: string) =>
  database.read<string>(notePath(eventId, userId)) ?? ''

/**
 * The answer to the hosts' question is for all who see the answers; a note is for the hosts alone, and stays
 * so when they ask something later.
 */
export function placeNote(event: EventRecord, userId: string, text: string) {
  const isForAll = Boolean(event.attendeeQuestions)
  return {
    changes: isForAll ? {} : {[notePath(event.eventId ?? '', userId)]: text || null},
    message: isForAll && text ? text : undefined,
  }
}
