import type {Database} from '../database/Database.ts'
import type {EventRecord} from './eventRecords.ts'

const notePath = (eventId: string, userId: string) => `eventNotes/${eventId}/${userId}`

export const findNote = (database: Database, eventId: string, userId: string) =>
  database.read<string>(notePath(eventId, userId)) ?? ''

/**
 * The answer to the hosts' question is for all who see the answers; a note is for the hosts alone, and stays
 * so when they ask something later.
 */
export function classifyMessage(
  database: Database,
  event: EventRecord,
  {isNote = false, text, userId}: {isNote?: boolean; text: string; userId: string},
) {
  const eventId = event.eventId ?? ''
  // An answer never replaces a note, even when the hosts have just removed their question.
  const isAnswer =
    !isNote && (Boolean(event.attendeeQuestions) || findNote(database, eventId, userId) !== '')
  return {
    changes: isAnswer ? {} : {[notePath(eventId, userId)]: text || null},
    message: isAnswer && text ? text : undefined,
  }
}
