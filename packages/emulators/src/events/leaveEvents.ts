import {listActiveParticipants} from '../chat/unansweredChats.ts'
import {removeFromChat} from '../chat/participants.ts'
import {findThread} from '../chat/threads.ts'
import type {Database} from '../database/Database.ts'
import {hasNoPushes} from '../notifications/notifyPeople.ts'
import {getsRefund, isUnpaidPlace} from '../payments/events/eventHolds.ts'
import {findMember, listLeaders} from '../records/membership.ts'
import {isGroupInactive, readLastLeader} from '../records/inactiveGroups.ts'
import {hasSettings} from '../records/people.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {cancelEvent} from './cancelEvent.ts'
import {
  hasEnded,
  hostingGroupIds,
  hostIds,
  isHostedBy,
  readAllEvents,
  readAnswer,
  readAttendance,
  readEvent,
} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'
import {isForRoles, isBannedFromEvent} from './eventRights.ts'
import {keepsPlace, readEventPayment} from './prices.ts'
import {repeatEndedEvents} from './recurrence.ts'
import {saveEvent} from './saveEvent.ts'
import {sendEventNotification, notifyRemovedGuest} from './notifyOfEvent.ts'

const deleteAnswer = (database: Database, eventId: string, userId: string) =>
  database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null})

/** Cancels the coming events of a group without members, so that non-members don't pay for them. */
export function cancelGroupEvents(world: World, groupId: string) {
  // Otherwise, recurring events that have just ended would be repeated later.
  repeatEndedEvents(world.database)
  const lastLeaderId = readLastLeader(world.database, groupId)
  for (const {event, eventId} of readAllEvents(world.database)) {
    if (event.communityId !== groupId || event.canceled || event.isDraft || hasEnded(event))
      continue
    cancelEvent(world, event, eventId, lastLeaderId)
  }
}

/** Notifies a host who is now the only one of an event, unless they have removed the other one themselves. */
function notifyOnlyHost(world: World, event: EventRecord, before: EventRecord) {
  const [hostId = '', ...others] = hostIds(event)
  const wasAlone = hostIds(before).join() === hostId
  const hasRemovedHost = world.journal.userId === hostId && hostIds(before).includes(hostId)
  if (others.length > 0 || wasAlone || hasRemovedHost || event.canceled || event.isDraft) return
  sendEventNotification(world, event, {
    body: [
      'The host has left. You are now the only host of this event.',
      'ホストが抜けたため、このイベントのホストはあなただけになりました。',
    ],
    channelId: 'miscellaneousImportant',
    isMailedTo: hasNoPushes(world),
    notificationType: 'Event_NewHost',
    userIds: [hostId],
  })
}

/**
 * When a member leaves, hands their coming events over to the other hosts, or to a leader of the group. The
 * former host stays registered as a guest, unless they would have to pay for it.
 */
function handOverEvents(world: World, groupId: string, userId: string) {
  const {database} = world
  if (isGroupInactive(database, groupId)) {
    cancelGroupEvents(world, groupId)
    return
  }
  // Recurring events that have just ended are repeated first, while they have their hosts.
  repeatEndedEvents(database)
  const isStillMember = (id: string) => findMember(database, groupId, id) !== null
  const [newOwnerId] = listLeaders(database, groupId)
  for (const {event, eventId} of readAllEvents(database)) {
    const isOver = !event.isDraft && hasEnded(event)
    if (event.communityId !== groupId || !isHostedBy(event, userId) || isOver) continue
    const [ownerId = newOwnerId, ...others] = hostIds(event).filter(isStillMember)
    if (!ownerId) continue
    const isUnpaid = isUnpaidPlace(database, eventId, userId)
    if (isUnpaid) deleteAnswer(database, eventId, userId)
    const updatedEvent = {
      ...event,
      eventId,
      hostUserIds: Object.fromEntries([ownerId, ...others].map(id => [id, true])),
      ownerId: event.ownerId === userId ? ownerId : event.ownerId,
    }
    saveEvent(database, eventId, updatedEvent)
    notifyOnlyHost(world, updatedEvent, event)
    if (isUnpaid && !event.canceled) {
      notifyRemovedGuest(world, {...event, eventId}, userId, {isRefunded: false})
    }
  }
}

/**
 * When a user deletes their account, hands their personal events over to another host, or cancels them. Hosts
 * count only if they have been active in the event: others may not know that they were added.
 */
export function handOverPersonalEvents(world: World, userId: string) {
  const {database} = world
  repeatEndedEvents(database)
  // Past events keep hosts who have deleted their account, and may get a new date.
  const isAvailable = (id: string) => id !== userId && hasSettings(database, id)
  for (const {event, eventId} of readAllEvents(database)) {
    const {canceled, communityId, isDraft, ownerId} = event
    const isOver = !isDraft && hasEnded(event)
    if (communityId || canceled || !isHostedBy(event, userId) || isOver) continue
    const otherHosts = hostIds(event).filter(isAvailable)
    const activeIds = listActiveParticipants(database, eventId, {chatType: 'chatEvent'})
    const hasAgreed = (id: string) =>
      [ownerId, event.lastUpdateUserId].includes(id) || activeIds.has(id)
    // Without another active host, the event returns to its creator.
    const newOwnerId = [...otherHosts, ownerId ?? ''].filter(isAvailable).find(hasAgreed)
    if (!newOwnerId) {
      // A draft is deleted, since nobody else has worked on it.
      if (isDraft) saveEvent(database, eventId, null)
      else cancelEvent(world, event, eventId, userId)
    } else {
      const hostUserIds = Object.fromEntries([...otherHosts, newOwnerId].map(id => [id, true]))
      const updatedEvent = {
        ...event,
        eventId,
        hostUserIds,
        ownerId: ownerId === userId ? newOwnerId : ownerId,
      }
      saveEvent(database, eventId, updatedEvent)
      notifyOnlyHost(world, updatedEvent, event)
    }
  }
}

const listAnsweredEvents = (database: Database, userId: string) =>
  readAllEvents(database).flatMap(({event, eventId}) => {
    const answer = readAnswer(database, eventId, userId)
    return answer ? [{answer, event, eventId, isOver: hasEnded(event)}] : []
  })

/**
 * Removes a former member from the group's events for roles, except for paid or used places and past events
 * that they attended. They can be invited again as a guest.
 */
function removeFromGroupRoleEvents(world: World, groupId: string, userId: string) {
  const {database} = world
  for (const {answer, event, eventId, isOver} of listAnsweredEvents(database, userId)) {
    const hasAttended = isOver && answer.going === 'yes'
    if (event.communityId !== groupId || !isForRoles(event) || hasAttended) continue
    if (keepsPlace(database, event, {answer, userId})) continue
    deleteAnswer(database, eventId, userId)
    if (answer.going === 'yes' && !event.canceled) {
      notifyRemovedGuest(world, {...event, eventId}, userId, {isRefunded: false})
    }
  }
}

export const onMembersLeft: DatabaseTrigger = (world, paths) => {
  const {database} = world
  for (const [area, groupId, userId, field] of paths) {
    if (area !== 'communityMembers' || !groupId || !userId || field) continue
    if (findMember(database, groupId, userId)) continue
    handOverEvents(world, groupId, userId)
    removeFromGroupRoleEvents(world, groupId, userId)
    // The user may be banned from another hosting group, and have attended as a member of this one.
    removeBannedUserFromEvents(world, groupId, userId)
  }
}

/** Removes a banned user from coming events, with refunds, and from the chats of past ones. */
export function removeBannedUserFromEvents(world: World, groupId: string, userId: string) {
  const {database} = world
  for (const {answer, event, eventId, isOver} of listAnsweredEvents(database, userId)) {
    if (!hostingGroupIds(event).includes(groupId) || !isBannedFromEvent(database, event, userId))
      continue
    const thread = findThread(database, eventId)
    if (!isOver) {
      const isRefunded = getsRefund(database, {...event, eventId}, userId)
      deleteAnswer(database, eventId, userId)
      if (answer.going === 'yes' && !event.canceled) {
        notifyRemovedGuest(world, {...event, eventId}, userId, {isRefunded})
      }
    } else if (thread) removeFromChat(database, eventId, thread, userId)
  }
}

/**
 * Removes banned users from an event that gets a new date or another hosting group, with refunds, before
 * anybody is charged. They had been banned after its end, or by the new group.
 */
export const removeBannedAttendees: DatabaseTrigger = (world, paths) => {
  const {database} = world
  const eventIds = paths.flatMap(([area, version, id]) =>
    area === 'events' && version === 'v2' && id ? [id] : [],
  )
  for (const eventId of new Set(eventIds)) {
    const event = readEvent(database, eventId)
    if (!event || event.canceled || event.isDraft || hasEnded(event)) continue
    const banned = Object.entries(readAttendance(database, eventId))
      .filter(([userId, {hosting}]) => !hosting && isBannedFromEvent(database, event, userId))
      .map(([userId, {going}]) => ({
        going,
        isRefunded: getsRefund(database, {...event, eventId}, userId),
        userId,
      }))
    if (banned.length === 0) continue
    database.write(
      Object.fromEntries(
        banned.map(({userId}) => [`eventAttendance/v2/${eventId}/${userId}`, null]),
      ),
    )
    for (const {going, isRefunded, userId} of banned) {
      if (going === 'yes') notifyRemovedGuest(world, {...event, eventId}, userId, {isRefunded})
    }
  }
}

/** Removes a user from the drafts and coming personal events of a host who has blocked them. */
export function removeFromEventsOfHost(world: World, hostId: string, userId: string) {
  const {database} = world
  for (const {event, eventId} of readAllEvents(database)) {
    const isOver = !event.isDraft && hasEnded(event)
    if (event.communityId || event.ownerId !== hostId || isOver) continue
    if (isHostedBy(event, userId)) {
      const {[userId]: _, ...hostUserIds} = event.hostUserIds ?? {}
      // Users keep an event that was handed over to them. Otherwise, `removeBannedAttendees` then removes them.
      if (hostUserIds[hostId]) saveEvent(database, eventId, {...event, hostUserIds})
      continue
    }
    const answer = readAnswer(database, eventId, userId)
    if (!answer) continue
    deleteAnswer(database, eventId, userId)
    if (answer.going === 'yes' && !event.canceled) {
      notifyRemovedGuest(world, {...event, eventId}, userId, {isRefunded: false})
    }
  }
}

/**
 * Removes a user who deletes their account from coming events, so that they are not charged. Paid places
 * stay.
 */
export function releasePlacesOfUser(database: Database, userId: string) {
  for (const {answer, event, eventId, isOver} of listAnsweredEvents(database, userId)) {
    const isPaid = readEventPayment(database, event, userId)?.status === 'paid'
    if (!isOver && !isPaid && !answer.hosting) deleteAnswer(database, eventId, userId)
  }
}
