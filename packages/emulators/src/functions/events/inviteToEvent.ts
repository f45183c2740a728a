import {ZorviLinks} from '../../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../../database/Database.ts'
import {readAnswer, readEvent} from '../../events/eventRecords.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {canEditEvent, isBannedFromEvent} from '../../events/eventRights.ts'
import {
  attendeeFields,
  touchPendingEvents,
  touchPendingEventsOfGroups,
} from '../../events/saveEvent.ts'
import {takeInvitation} from '../../events/notifyOfEvent.ts'
import {FunctionError} from '../../FunctionError.ts'
import {newId} from '../../ids.ts'
import {invitePath} from '../../invites/inviteRecords.ts'
import {notifyPeople} from '../../notifications/notifyPeople.ts'
import {hasBlockBetween} from '../../records/blocks.ts'
import {displayName, readSettings} from '../../records/people.ts'
import {mayWriteTo} from '../../records/contactRights.ts'
import type {Person} from '../../signIn/Accounts.ts'
import {countUse, readId} from '../callable.ts'
import type {Call, Payload} from '../callable.ts'
import {requireInvitableEvent} from './requireEvent.ts'

/** Whom somebody may ask: whom they can write to, and who was at the event of theirs that it repeats. */
function mayAsk(database: Database, event: EventRecord, person: Person, userId: string) {
  if (
    isBannedFromEvent(database, event, userId) ||
    hasBlockBetween(database, person.userId, userId)
  )
    return false
  if (mayWriteTo(database, person.userId, userId)) return true
  const earlierId = event.duplicateFromEventId ?? ''
  const earlier = readEvent(database, earlierId)
  return (
    earlier !== null &&
    canEditEvent(database, earlier, person) &&
    readAnswer(database, earlierId, userId) !== null
  )
}

/** Asks people of the app; who has answered already is left alone. */
export function inviteUsers(payload: Payload, call: Call) {
  const {event, eventId, person} = requireInvitableEvent(payload, call)
  if (event.isDraft) throw new FunctionError('failed-precondition', 'Nobody can open a draft')
  const {world} = call
  const {database} = world
  const asked = Array.isArray(payload.userIds) ? payload.userIds : []
  const userIds = [...new Set(asked.map(userId => readId({userId}, 'userId')))].filter(
    userId => !readAnswer(database, eventId, userId) && mayAsk(database, event, person, userId),
  )
  countUse(call, 'invitations', {amount: userIds.length})
  const owner = {name: displayName(readSettings(database, person.userId)), userId: person.userId}
  const path = ZorviLinks.Event_Details(event.communityId, eventId)
  for (const userId of userIds) {
    const inviteId = newId()
    const now = Date.now()
    database.write({
      ...touchPendingEvents(database, `userSettings/${userId}`),
      ...touchPendingEventsOfGroups(database, event),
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
  notifyPeople(world, {
    body: [`${owner.name} invites you`, `${owner.name}さんがあなたを招待しています`],
    channelId: 'miscellaneousImportant',
    communityId: event.communityId,
    deepLink: path,
    inboxId: `event_${eventId}`,
    inboxPicture: {userId: person.userId},
    notificationType: 'Prospect_Invited',
    senderId: person.userId,
    title: event.name ?? '',
    userIds: userIds.filter(userId => takeInvitation(world, person.userId, userId)),
  })
  return null
}
