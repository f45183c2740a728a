import {listActiveParticipants} from '../chat/unansweredChats.ts'
import {removeFromChat} from '../chat/participants.ts'
import {findThread} from '../chat/threads.ts'
import type {Database} from '../database/Database.ts'
import {getsRefund, isUnpaidPlace} from '../payments/events/eventHolds.ts'
import {readGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import {isGroupInactive, readLastLeader} from '../records/inactiveGroups.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {cancelEvent} from './cancelEvent.ts'
import {
  hasEnded,
  hostingGroupIds,
  hostIds,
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
import {sendEventNotification, notifyRemovedGuests} from './notifyOfEvent.ts'

const deleteAnswer = (database: Database, eventId: string, userId: string) =>
  database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null})

/** Where nobody is left, guests from outside would pay for nothing. */
export function cancelGroupEvents(world: World, groupId: string) {
  // What has just ended would come again.
  repeatEndedEvents(world.database)
  const lastLeaderId = readLastLeader(world.database, groupId)
  for (const {event, eventId} of readAllEvents(world.database)) {
    if (event.communityId !== groupId || event.canceled || event.isDraft || hasEnded(event))
      continue
    cancelEvent(world, event, eventId, lastLeaderId)
  }
}

/** Nobody runs an event alone without knowing of it. */
function notifyOnlyHost(world: World, event: EventRecord, before: EventRecord) {
  const [hostId = '', ...others] = hostIds(event)
  const wasAlone = hostIds(before).join() === hostId
  if (others.length > 0 || wasAlone || event.canceled || event.isDraft) return
  sendEventNotification(world, event, {
    body: [
      'The host has left. You are now the only host of this event.',
      'ホストが抜けたため、このイベントのホストはあなただけになりました。',
    ],
    channelId: 'miscellaneousImportant',
    notificationType: 'Event_NewHost',
    userIds: [hostId],
  })
}

/**
 * Whoever leaves a group hands its coming events over: to those who host them too, or to who leads the
 * group. They stay on the list as a guest, but for a place that they would have to pay now.
 */
function handOverEvents(world: World, groupId: string, userId: string) {
  const {database} = world
  if (isGroupInactive(database, groupId)) {
    cancelGroupEvents(world, groupId)
    return
  }
  // What has just ended comes again with the hosts that it had.
  repeatEndedEvents(database)
  const isStillMember = (id: string) => findMember(database, groupId, id) !== null
  const heirId = Object.keys(readGroup(database, groupId)?.leadUserIds ?? {}).find(isStillMember)
  for (const {event, eventId} of readAllEvents(database)) {
    const isRunBy = event.ownerId === userId || hostIds(event).includes(userId)
    const isOver = !event.isDraft && hasEnded(event)
    if (event.communityId !== groupId || !isRunBy || isOver) continue
    const [ownerId = heirId, ...others] = hostIds(event).filter(isStillMember)
    if (!ownerId) continue
    const isUnpaid = isUnpaidPlace(database, eventId, userId)
    if (isUnpaid) deleteAnswer(database, eventId, userId)
    const handedOver = {
      ...event,
      eventId,
      hostUserIds: Object.fromEntries([ownerId, ...others].map(id => [id, true])),
      ownerId: event.ownerId === userId ? ownerId : event.ownerId,
    }
    saveEvent(database, eventId, handedOver)
    notifyOnlyHost(world, handedOver, event)
    if (isUnpaid && !event.canceled) {
      notifyRemovedGuests(world, {...event, eventId}, userId, {isRefunded: false})
    }
  }
}

/**
 * What somebody has planned outside of groups goes on with those who host it too, or not at all. By a name on
 * its list alone nobody has agreed to run it.
 */
export function handOverPersonalEvents(world: World, userId: string) {
  const {database} = world
  repeatEndedEvents(database)
  for (const {event, eventId} of readAllEvents(database)) {
    const {canceled, communityId, isDraft, ownerId} = event
    const isRunBy = ownerId === userId || hostIds(event).includes(userId)
    const isOver = !isDraft && hasEnded(event)
    if (communityId || canceled || !isRunBy || isOver) continue
    const others = hostIds(event).filter(id => id !== userId)
    const speakers = listActiveParticipants(database, eventId, {chatType: 'chatEvent'})
    const hasAgreed = (id: string) =>
      [ownerId, event.lastUpdateUserId].includes(id) || speakers.has(id)
    const heirId = others.find(hasAgreed)
    if (!heirId) {
      // A draft was nobody else's, who would publish it with a nameless host.
      if (isDraft) saveEvent(database, eventId, null)
      else cancelEvent(world, event, eventId, userId)
    } else {
      const hostUserIds = Object.fromEntries(others.map(id => [id, true]))
      const handedOver = {
        ...event,
        eventId,
        hostUserIds,
        ownerId: ownerId === userId ? heirId : ownerId,
      }
      saveEvent(database, eventId, handedOver)
      notifyOnlyHost(world, handedOver, event)
    }
  }
}

const listAnswered = (database: Database, userId: string) =>
  readAllEvents(database).flatMap(({event, eventId}) => {
    const answer = readAnswer(database, eventId, userId)
    return answer ? [{answer, event, eventId, isOver: hasEnded(event)}] : []
  })

/**
 * What a group holds for some of its roles ends with the membership, but for places that are paid or used.
 * Who is asked to it later comes as a guest, and who was there keeps what they have seen.
 */
function removeFromGroupRoleEvents(world: World, groupId: string, userId: string) {
  const {database} = world
  for (const {answer, event, eventId, isOver} of listAnswered(database, userId)) {
    const wasThere = isOver && answer.going === 'yes'
    if (event.communityId !== groupId || !isForRoles(event) || wasThere) continue
    if (keepsPlace(database, event, {answer, userId})) continue
    deleteAnswer(database, eventId, userId)
    if (answer.going === 'yes' && !event.canceled) {
      notifyRemovedGuests(world, {...event, eventId}, userId, {isRefunded: false})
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
    // Whom another group that holds an event has banned came as a member of this one.
    removeFromBannedEvents(world, groupId, userId)
  }
}

/** Whoever was banned gives their places back, with the money, and is no longer part of the chats. */
export function removeFromBannedEvents(world: World, groupId: string, userId: string) {
  const {database} = world
  for (const {answer, event, eventId, isOver} of listAnswered(database, userId)) {
    if (!hostingGroupIds(event).includes(groupId) || !isBannedFromEvent(database, event, userId))
      continue
    const thread = findThread(database, eventId)
    if (!isOver) {
      const isRefunded = getsRefund(database, {...event, eventId}, userId)
      deleteAnswer(database, eventId, userId)
      if (answer.going === 'yes' && !event.canceled) {
        notifyRemovedGuests(world, {...event, eventId}, userId, {isRefunded})
      }
    } else if (thread) removeFromChat(database, eventId, thread, userId)
  }
}

/**
 * Who was banned after an event's end, or by a group that holds it only now, can't come to it on its new
 * date: their place ends, with the money, before anybody is charged.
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
      if (going === 'yes') notifyRemovedGuests(world, {...event, eventId}, userId, {isRefunded})
    }
  }
}

/** Whom a host has blocked finds nothing of their plans any more: nobody keeps a place there for them. */
export function removeFromEventsOfHost(world: World, hostId: string, userId: string) {
  const {database} = world
  for (const {answer, event, eventId, isOver} of listAnswered(database, userId)) {
    if (event.communityId || event.ownerId !== hostId || isOver || answer.hosting) continue
    deleteAnswer(database, eventId, userId)
    if (answer.going === 'yes' && !event.canceled) {
      notifyRemovedGuests(world, {...event, eventId}, userId, {isRefunded: false})
    }
  }
}

/** Whoever deletes their account takes no place any more, and is charged for none. */
export function releasePlacesOfUser(database: Database, userId: string) {
  for (const {answer, event, eventId, isOver} of listAnswered(database, userId)) {
    const isPaid = readEventPayment(database, event, userId)?.status === 'paid'
    if (!isOver && !isPaid && !answer.hosting) deleteAnswer(database, eventId, userId)
  }
}
