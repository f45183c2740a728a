import type {Database} from '../database/Database.ts'
import type {EventRecord} from './eventRecords.ts'

const notePath = (eventId: string, userId: string) => `eventNotes/${eventId}/${userId}`

export const findNote = (database: Database, eventId: string, userId: string) =>
  database.read<string>(notePath(eventId, userId)) ?? ''

/**
 * Decides whether an attendee's text is an answer to the hosts' question or a note. Answers are visible to
 * everybody who sees the attendees, notes only to hosts. A note stays private when the hosts ask a question
 * later.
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
