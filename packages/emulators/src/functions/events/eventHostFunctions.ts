import {isRecord} from '../../checks.ts'
import {cancelEvent} from '../../events/cancelEvent.ts'
import {startDrawingFlyers} from '../../events/drawFlyers.ts'
import {
  hasEnded,
  hostIds,
  readAnswer,
  readAttendance,
  readEvent,
} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {canReadAttendance, isHost, canEditAllEvents} from '../../events/eventRights.ts'
import {classifyMessage} from '../../events/attendeeNotes.ts'
import {listWaiting} from '../../events/places.ts'
import {readEventPayment} from '../../events/prices.ts'
import {saveEvent} from '../../events/saveEvent.ts'
import {announceToPartner, sendEventNotification} from '../../events/notifyOfEvent.ts'
import {FunctionError, failedPrecondition} from '../../FunctionError.ts'
import {findAgreedPrice} from '../../payments/events/eventHolds.ts'
import {minimumCharge} from '../../payments/platformFee.ts'
import {readGroup} from '../../records/groups.ts'
import type {World} from '../../World.ts'
import {readId, readNumber, readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireLeader} from '../groups/requireGroup.ts'
import {
  mergeCollaborators,
  requireCanPublish,
  validateEvent,
  notifyAboutSavedEvent,
  updateEventOnce,
} from './eventEditing.ts'
import {readNote} from './eventFunctions.ts'
import {exportAttendees} from './exportAttendees.ts'
import {inviteUsers} from './inviteToEvent.ts'
import {requireEditableEvent, requireEvent, requireUncanceled} from './requireEvent.ts'

/** Publishes a draft under its existing id. Does nothing if it is already published. */
function publish(payload: Payload, call: Call) {
  const {event, eventId} = requireEditableEvent(payload, call)
  if (!event.isDraft) return eventId
  requireCanPublish(call, event)
  const {world} = call
  const fields = {...event, createdAt: Date.now(), eventId, isDraft: undefined}
  const published = mergeCollaborators(fields, event)
  validateEvent(call, published, event)
  saveEvent(world.database, eventId, published)
  notifyAboutSavedEvent(call, published, event, readText(payload, 'notificationMode'))
  return eventId
}

/** Moves a user within the queue for places by reassigning the registration times that it is ordered by. */
function adjustWaitlist(payload: Payload, call: Call) {
  const {event, eventId} = requireEditableEvent(payload, call)
  const {world} = call
  const {database} = world
  const userId = readId(payload, 'userId')
  const position = readNumber(payload, 'position')
  if (!Number.isInteger(position) || position < 1) {
    throw new FunctionError('invalid-argument', 'The position has to be 1 or higher')
  }
  const attendance = readAttendance(database, eventId)
  // With a capacity of 0 everybody is waiting, so this returns all registered users in order.
  const queue = listWaiting({...event, attendanceCapacity: 0}, attendance)
  if (!queue.includes(userId)) throw new FunctionError('not-found', 'The user is not in the queue')
  const times = queue.map(id => attendance[id]?.timestampLastModified ?? 0)
  const order = queue.filter(id => id !== userId)
  order.splice(position - 1, 0, userId)
  let last = 0
  const changes = order.map((id, index) => {
    last = Math.max(times[index] ?? 0, last + 1)
    return [`eventAttendance/v2/${eventId}/${id}/timestampLastModified`, last]
  })
  database.write(Object.fromEntries(changes))
  return null
}

function setPrice(payload: Payload, call: Call) {
  const {event, eventId} = requireEditableEvent(payload, call)
  const {database} = call.world
  const userId = readId(payload, 'userId')
  const price = payload.priceInCentsOverride
  const answer = readAnswer(database, eventId, userId)
  if (!event.communityId || !answer)
    throw new FunctionError('not-found', 'The user is not registered')
  // Tickets can have different currencies.
  const {currency = event.currency ?? 'usd', status} =
    readEventPayment(database, event, userId) ?? {}
  const isPrice = typeof price === 'number' && Number.isInteger(price) && price >= 0
  if (!isPrice || (price > 0 && price < minimumCharge(currency))) {
    throw new FunctionError('invalid-argument', 'This price can’t be charged')
  }
  if (status === 'paid') throw failedPrecondition('Already paid')
  // The failed charge is a separate debt, which a new price wouldn't reduce.
  if (status === 'error') throw failedPrecondition('The user’s card was declined')
  const path = `stripe/eventPayments/${event.communityId}/${eventId}/${userId}`
  const guestId = payload.guestId ? readId(payload, 'guestId') : undefined
  if (price > findAgreedPrice(database, eventId, {guestId, userId})) {
    const reason = {reason: 'price-agreed'}
    throw new FunctionError('failed-precondition', 'The user has agreed to a lower price', reason)
  }
  if (guestId) {
    if (!answer.guests?.[guestId]) throw new FunctionError('not-found', 'There is no such guest')
    database.write({[`${path}/guestPrices/${guestId}/priceInCents`]: price})
  } else {
    database.write({
      [`${path}/priceInCents`]: price,
      [`${path}/priceWasAdjusted`]: true,
      // The price applies to the current ticket only. Users who have none yet get it for any ticket.
      [`${path}/registrationTypeId`]: (answer.going === 'yes' && answer.registrationTypeId) || null,
    })
  }
  return null
}

/** Notifies the user who invited a group to co-host an event of its answer, unless they gave it themselves. */
function notifyCollabRequester(
  world: World,
  event: EventRecord,
  {groupId, isAccepted, leaderId}: {groupId: string; isAccepted: boolean; leaderId: string},
) {
  const {database} = world
  const requesterId = event.collaborators?.[groupId]?.createdBy ?? ''
  const name = readGroup(database, groupId)?.communityName ?? ''
  // The user may have left the group since, or lost the right to edit events.
  const canRequesterEdit =
    isHost(database, event, requesterId) ||
    canEditAllEvents(database, event.communityId ?? '', requesterId)
  sendEventNotification(world, event, {
    body: isAccepted
      ? [
          `${name} now holds this event with you`,
          `「${name}」がこのイベントを共同開催することになりました`,
        ]
      : [
          `${name} declined to hold this event with you`,
          `「${name}」がこのイベントの共同開催を辞退しました`,
        ],
    channelId: 'eventsUpdated',
    notificationType: isAccepted ? 'Event_CollabAccepted' : 'Event_Changed',
    userIds: (canRequesterEdit
      ? [requesterId]
      : hostIds(event).filter(id => isHost(database, event, id))
    ).filter(id => id !== leaderId),
  })
}

/** Accepts or declines an invitation to co-host an event, for the leaders of the invited group. */
function answerCollaboration(payload: Payload, call: Call, isAccepted: boolean) {
  const {groupId, person} = requireLeader(payload, call)
  const {world} = call
  const eventId = readId(payload, 'eventId')
  const event = readEvent(world.database, eventId)
  const entry = event?.collaborators?.[groupId]
  if (isAccepted && entry?.status === 'accepted') return null
  if (!event || entry?.status !== 'invited') {
    if (!isAccepted && !entry) return null
    throw new FunctionError('not-found', 'There is no such request')
  }
  if (isAccepted) requireUncanceled(event)
  const {[groupId]: _, ...others} = event.collaborators ?? {}
  const collaborators = isAccepted
    ? {...others, [groupId]: {...entry, status: 'accepted'} as const}
    : others
  saveEvent(world.database, eventId, {...event, collaborators})
  if (isAccepted && event.communityId) {
    // When hosts choose co-hosting groups, recent partners come first.
    world.database.write({
      [`eventCollabSettings/${event.communityId}/${groupId}/lastCollabTimestamp`]: Date.now(),
      [`eventCollabSettings/${groupId}/${event.communityId}/lastCollabTimestamp`]: Date.now(),
    })
  }
  const partner = {groupId, leaderId: person.userId}
  if (!event.canceled && !hasEnded(event))
    notifyCollabRequester(world, {...event, eventId}, {...partner, isAccepted})
  if (isAccepted) announceToPartner(world, {...event, collaborators, eventId}, partner)
  return null
}

export const eventHostFunctions = {
  'events-adjustWaitlist': adjustWaitlist,
  'events-collabAcceptInvite': (payload, call) => answerCollaboration(payload, call, true),
  'events-collabDeclineInvite': (payload, call) => answerCollaboration(payload, call, false),
  'events-exportAttendeeData': exportAttendees,
  'events-publishEventFromDraft': publish,
  'events-sendEventUserInvites': inviteUsers,
  'events-updatePriceForAttendee': setPrice,

  /** Updates whether the caller can subscribe to an event that another group co-hosts. */
  'events-updateReadAcls': (payload, call) => {
    const person = requirePerson(call)
    const {event, eventId} = requireEvent(payload, call)
    const {database} = call.world
    const isOpen = canReadAttendance(database, eventId, event, person)
    database.write({[`eventReadAcls/${person.userId}/${eventId}`]: isOpen || null})
    return null
  },

  'events-updateRsvpMessage': (payload, call) => {
    const {userId} = requirePerson(call)
    const {event, eventId} = requireEvent(payload, call)
    // Notes written before the hosts added a question stay visible to hosts only.
    const isNote = payload.isNote === true
    const {database} = call.world
    const text = readNote(payload, {isNote})
    const {changes, message} = classifyMessage(database, event, {isNote, text, userId})
    if (!readAnswer(database, eventId, userId)) throw failedPrecondition('Register first')
    const answer = `eventAttendance/v2/${eventId}/${userId}`
    database.write({
      ...changes,
      [`${answer}/lastUpdatedAt`]: Date.now(),
      // Editing the note doesn't change the answer to the hosts' question.
      ...(!(isNote && event.attendeeQuestions) && {[`${answer}/message`]: message ?? null}),
    })
    return null
  },

  'events-updateShareableImage': (payload, call) => {
    const {event, eventId} = requireEvent(payload, call)
    requirePerson(call)
    const {database} = call.world
    const status = event.promotionMediaStatus
    if (!event.image || status === 'ok' || status === 'pending') return null
    database.write({[`events/v2/${eventId}/promotionMediaStatus`]: 'pending'})
    startDrawingFlyers(call.world, event, eventId)
    return null
  },
} satisfies Callables

export const eventInviteCreateTypes = {eventInvites: inviteUsers} satisfies Callables

export const eventUpdateTypes = {
  event: (payload, call) => {
    const {event, eventId, person} = requireEditableEvent(payload, call)
    const updates = isRecord(payload.updates) ? payload.updates : {}
    if (updates.canceled !== true) return updateEventOnce(payload, call)
    if (event.canceled) return null
    cancelEvent(call.world, event, eventId, person.userId)
    return null
  },
} satisfies Callables
