import type {Database} from '../database/Database.ts'
import type {EventRecord} from './eventRecords.ts'

const notePath = (eventId: string, userId: string) => `eventNotes/${eventId}/${userId}`

export const findNote = (database: Database, eventId: string, userId: string) =>
  database.read<string>(notePath(eventId, userId)) ?? ''

/**
 * Decides whether an attendee's text is an answer to the hosts' question or a note. Answers are visible to
 * everybody who sees the attendees, notes only to hosts. A note stays private when the hosts ask a question
 * later. Returns the changes that store a note, and the `message` to store as the answer.
 */
export function classifyMessage(
  database: Database,
  event: EventRecord,
  {isNote = false, text, userId}: {isNote?: boolean; text: string; userId: string},
) {
  const eventId = event.eventId ?? ''
  // Without a question, a text is a note. But if the user already has a note, edits of it set `isNote`: any
  // other text answers a question that the hosts have just removed, and must not replace the note.
  const isAnswer =
    !isNote && (Boolean(event.attendeeQuestions) || findNote(database, eventId, userId) !== '')
  return {
    changes: isAnswer ? {} : {[notePath(eventId, userId)]: text || null},
    message: isAnswer && text ? text : undefined,
  }
}
