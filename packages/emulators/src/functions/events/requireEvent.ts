import {readEvent} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {canEditEvent, canReadEvent} from '../../events/eventRights.ts'
import {FunctionError} from '../../FunctionError.ts'
import {canInviteToEvent} from '../../invites/inviteRecords.ts'
import {isLeader} from '../../records/membership.ts'
import {countUse, readId, requirePerson} from '../callable.ts'
import type {Call, Payload} from '../callable.ts'

/** An event that the caller may see. */
export function requireEvent(payload: Payload, call: Call) {
  const eventId = readId(payload, 'eventId')
  const event = readEvent(call.world.database, eventId)
  if (!event || !canReadEvent(call.world.database, eventId, event, call.person)) {
    // Whoever got a link to what is for some roles hears that much, and nothing of the event.
    const isPrivate = event !== null && !event.isDraft
    const details = isPrivate ? {reason: 'private-event'} : undefined
    throw new FunctionError('not-found', 'There is no such event', details)
  }
  return {event, eventId}
}

export function requireEditableEvent(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {event, eventId} = requireEvent(payload, call)
  if (!canEditEvent(call.world.database, event, person)) {
    throw new FunctionError('permission-denied', 'Only for those who run the event')
  }
  return {event, eventId, person}
}

/** Nobody changes, or is asked to, what doesn't take place. */
export function requireUncanceled({canceled}: EventRecord) {
  if (!canceled) return
  const reason = {reason: 'event-canceled'}
  throw new FunctionError('failed-precondition', 'This event is canceled', reason)
}

export function requireInvitableEvent(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {event, eventId} = requireEvent(payload, call)
  if (!canInviteToEvent(call.world.database, event, person)) {
    throw new FunctionError('permission-denied', 'Only for those who may invite to the event')
  }
  requireUncanceled(event)
  return {event, eventId, person}
}

/**
 * Whoever is put on an event's list has agreed to no more than who is invited. Those who lead its group
 * reach all members anyway.
 */
export function countAdded(
  call: Call,
  {communityId = ''}: EventRecord,
  userIds: readonly string[],
) {
  if (isLeader(call.world.database, communityId, call.person)) return
  countUse(call, 'invitations', {amount: userIds.length})
}
