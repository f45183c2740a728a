import {longestRsvpMessage} from '../../../../components/src/model/events/eventRecords.ts'
import {isNumericKey, isRecord} from '../../checks.ts'
import {mergeIntoRecord} from '../../threeWayMerge.ts'
import {answerEvent} from '../../events/answerEvent.ts'
import {deleteEvent} from '../../events/cancelEvent.ts'
import {checkIn} from '../../events/checkIn.ts'
import {isInterested, readAnswer, readEvent} from '../../events/eventRecords.ts'
import type {Going, Guest} from '../../events/eventRecords.ts'
import {canEditEvent} from '../../events/eventRights.ts'
import {notifyRemovedGuest} from '../../events/notifyOfEvent.ts'
import {FunctionError} from '../../FunctionError.ts'
import {recordInviter} from '../../invites/inviteRecords.ts'
import {getsRefund} from '../../payments/events/eventHolds.ts'
import {remindOfDues} from '../../payments/remindOfDues.ts'
import {readId, readNumber, readText, requirePerson} from '../callable.ts'
import type {Callables, Payload} from '../callable.ts'
import {enforceAddedAttendeesLimit, requireEditableEvent, requireEvent} from './requireEvent.ts'

const isGoing = (text: string): text is Going => ['', 'maybe', 'no', 'yes'].includes(text)

/** A value of null removes the guest. */
export function readGuests({guests}: Payload): Record<string, Guest | null> | undefined {
  if (!isRecord(guests)) return undefined
  return Object.fromEntries(
    Object.entries(guests).map(([guestId, guest]) => {
      if (!isRecord(guest)) return [guestId, null]
      if (isNumericKey(guestId)) {
        throw new FunctionError('invalid-argument', 'The id of a guest must not be a number')
      }
      return [
        guestId,
        {fullName: readText(guest, 'fullName').trim(), order: readNumber(guest, 'order')},
      ]
    }),
  )
}

/** Reads a user's message to the hosts. */
export function readNote(payload: Payload, {isNote = false} = {}) {
  const note = readText(payload, 'message').trim()
  // If the hosts have removed their question, the app joins answer and note with " • ".
  const longest = isNote ? 2 * longestRsvpMessage + 3 : longestRsvpMessage
  if (note.length > longest) throw new FunctionError('invalid-argument', 'The note is too long')
  return note
}

export const eventFunctions = {
  'events-checkInAttendee': (payload, call) => {
    const person = requirePerson(call)
    const {event, eventId} = requireEvent(payload, call)
    const {database} = call.world
    const userId = readId(payload, 'userId')
    const isIn = () => readAnswer(database, eventId, userId)?.checkedIn === true
    const wasIn = isIn()
    // Checking in a user who hasn't registered adds them to the event and its chat.
    const isAdding = payload.checkedIn === true && userId !== person.userId
    if (isAdding && !isInterested(readAnswer(database, eventId, userId))) {
      enforceAddedAttendeesLimit(call, event, [userId])
    }
    checkIn(database, event, person, {
      checkedIn: payload.checkedIn === true,
      guestId: payload.guestId ? readId(payload, 'guestId') : undefined,
      registrationTypeId: readText(payload, 'registrationTypeId'),
      userId,
    })
    const isNew = !wasIn && isIn()
    return {isReminded: isNew && remindOfDues(call.world, event.communityId ?? '', userId)}
  },

  'events-updateOneRsvp': (payload, call) => {
    const person = requirePerson(call)
    const {event, eventId} = requireEvent(payload, call)
    const {database} = call.world
    const userId = readId(payload, 'userId')
    if (userId !== person.userId && !canEditEvent(database, event, person)) {
      throw new FunctionError('permission-denied', 'Only hosts can change the RSVP of others')
    }
    const going = readText(payload, 'rsvpStatus')
    if (!isGoing(going)) throw new FunctionError('invalid-argument', 'The RSVP status is invalid')
    if (payload.inviteId && userId === person.userId) {
      recordInviter(database, userId, readId(payload, 'inviteId'))
    }
    const existing = readAnswer(database, eventId, userId)
    // The user may have registered again since the host loaded the list.
    if (going === '' && userId !== person.userId) {
      mergeIntoRecord({timestampLastModified: null}, call.baseValues, existing ?? {})
    }
    const before = existing?.going
    // Interested users also join the event's chat.
    const joinsChat = (answer: Going | undefined) => answer === 'yes' || answer === 'maybe'
    if (userId !== person.userId && joinsChat(going) && !joinsChat(before)) {
      enforceAddedAttendeesLimit(call, event, [userId])
    }
    const isRefunded = getsRefund(database, event, userId)
    const error = answerEvent(
      database,
      event,
      {
        going,
        guests: readGuests(payload),
        message: typeof payload.message === 'string' ? readNote(payload) : undefined,
        registrationTypeId: readText(payload, 'registrationTypeId'),
        userId,
      },
      person,
    )
    if (error) return {error}
    if (before && going === '' && userId !== person.userId) {
      notifyRemovedGuest(call.world, event, userId, {
        isRefunded,
        wasRegistered: before === 'yes',
      })
    }
    return {}
  },
} satisfies Callables

export const eventRemoveTypes = {
  event: (payload, call) => {
    // A repeated call: the event is already deleted.
    if (!readEvent(call.world.database, readId(payload, 'eventId'))) return null
    const {event, eventId, person} = requireEditableEvent(payload, call)
    deleteEvent(call.world, event, eventId, person.userId)
    return null
  },
} satisfies Callables
