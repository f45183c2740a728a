import {readEvent} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {canEditEvent, canReadEvent} from '../../events/eventRights.ts'
import {FunctionError} from '../../FunctionError.ts'
import {canInviteToEvent} from '../../invites/inviteRecords.ts'
import {isLeader} from '../../records/membership.ts'
import {enforceLimit, readId, requirePerson} from '../callable.ts'
import type {Call, Payload} from '../callable.ts'

/** Returns an event that the caller can see. */
export function requireEvent(payload: Payload, call: Call) {
  const eventId = readId(payload, 'eventId')
  const event = readEvent(call.world.database, eventId)
  if (!event || !canReadEvent(call.world.database, eventId, event, call.person)) {
    // Users with a link to a private event learn only that it is private.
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
    throw new FunctionError('permission-denied', 'Only for users who can edit the event')
  }
  return {event, eventId, person}
}

/** Canceled events can't be changed, and nobody can be invited to them. */
export function requireUncanceled({canceled}: EventRecord) {
  if (!canceled) return
  const reason = {reason: 'event-canceled'}
  throw new FunctionError('failed-precondition', 'This event is canceled', reason)
}

export function requireInvitableEvent(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {event, eventId} = requireEvent(payload, call)
  if (!canInviteToEvent(call.world.database, event, person)) {
    throw new FunctionError('permission-denied', 'Only for users who can invite to the event')
  }
  requireUncanceled(event)
  return {event, eventId, person}
}

/**
 * Users who are added to an event haven't agreed to it, so they count as invited. There is no limit for
 * leaders, who can reach all members anyway.
 */
export function enforceAddedAttendeesLimit(
  call: Call,
  {communityId = ''}: EventRecord,
  userIds: readonly string[],
) {
  if (isLeader(call.world.database, communityId, call.person)) return
  enforceLimit(call, 'invitations', {amount: userIds.length})
}
