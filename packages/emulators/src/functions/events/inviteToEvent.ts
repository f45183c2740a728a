import {ZorviLinks} from '../../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../../database/Database.ts'
import {describeForMail, describeForPush} from '../../events/describeForMail.ts'
import {readAnswer, readEvent} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {canEditEvent, findGroupForUser, isBannedFromEvent} from '../../events/eventRights.ts'
import {
  attendeeFields,
  buildPendingEventsTimestamp,
  buildPendingEventsTimestampsOfGroups,
} from '../../events/saveEvent.ts'
import {consumeInvitationLimit} from '../../events/notifyOfEvent.ts'
import {FunctionError} from '../../FunctionError.ts'
import {newId} from '../../ids.ts'
import {invitePath} from '../../invites/inviteRecords.ts'
import {hasNoPushes, notifyPeople} from '../../notifications/notifyPeople.ts'
import {hasBlockBetween} from '../../records/blocks.ts'
import {displayName, readSettings} from '../../records/people.ts'
import {canMessage} from '../../records/contactRights.ts'
import type {Person} from '../../signIn/Accounts.ts'
import {enforceLimit, readId} from '../callable.ts'
import type {Call, Payload} from '../callable.ts'
import {requireInvitableEvent} from './requireEvent.ts'

/** Users can invite people they can message, and attendees of the event that this one duplicates. */
function canInviteUser(database: Database, event: EventRecord, person: Person, userId: string) {
  if (
    isBannedFromEvent(database, event, userId) ||
    hasBlockBetween(database, person.userId, userId)
  )
    return false
  if (canMessage(database, person.userId, userId)) return true
  const earlierId = event.duplicateFromEventId ?? ''
  const earlier = readEvent(database, earlierId)
  return (
    earlier !== null &&
    canEditEvent(database, earlier, person) &&
    readAnswer(database, earlierId, userId) !== null
  )
}

/** Invites users who haven't responded to the event yet. */
export function inviteUsers(payload: Payload, call: Call) {
  const {event, eventId, person} = requireInvitableEvent(payload, call)
  if (event.isDraft)
    throw new FunctionError('failed-precondition', 'Users can’t be invited to a draft')
  const {world} = call
  const {database} = world
  const requestedIds = Array.isArray(payload.userIds) ? payload.userIds : []
  const userIds = [...new Set(requestedIds.map(userId => readId({userId}, 'userId')))].filter(
    userId =>
      !readAnswer(database, eventId, userId) && canInviteUser(database, event, person, userId),
  )
  enforceLimit(call, 'invitations', {amount: userIds.length})
  const owner = {name: displayName(readSettings(database, person.userId)), userId: person.userId}
  for (const userId of userIds) {
    const inviteId = newId()
    const now = Date.now()
    database.write({
      ...buildPendingEventsTimestamp(database, `userSettings/${userId}`),
      ...buildPendingEventsTimestampsOfGroups(database, event),
      [`eventAttendance/v2/${eventId}/${userId}`]: {
        ...attendeeFields(database, userId),
        going: 'invited',
        lastUpdatedAt: now,
        timestampLastModified: now,
        wasInvited: true,
      },
      [`userSettings/${userId}/personalInviteIds/${inviteId}`]: true,
      [invitePath(inviteId)]: {
        creationTimestamp: now,
        deeplink: ZorviLinks.Event_Details(event.communityId, eventId, inviteId),
        eventId,
        owner,
        source: 'app',
        type: 'personal',
      },
    })
  }
  const notified = userIds.filter(userId => consumeInvitationLimit(world, person.userId, userId))
  // Members of a co-hosting group find the invitation there.
  const groupOf = (userId: string) => findGroupForUser(database, event, userId)
  for (const [communityId, readers] of Map.groupBy(notified, groupOf)) {
    notifyPeople(world, {
      body: [`${owner.name} invites you`, `${owner.name}さんがあなたを招待しています`],
      channelId: 'miscellaneousImportant',
      communityId,
      deepLink: ZorviLinks.Event_Details(communityId, eventId),
      inboxId: `event_${eventId}`,
      inboxPicture: {userId: person.userId},
      isMailedTo: hasNoPushes(world),
      mailDetails: userId => describeForMail(database, event, userId),
      notificationType: 'Prospect_Invited',
      pushDetails: userId => describeForPush(database, event, userId),
      senderId: person.userId,
      title: event.name ?? '',
      userIds: readers,
    })
  }
  return null
}
