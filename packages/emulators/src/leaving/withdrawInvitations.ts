import {listActiveParticipants} from '../chat/unansweredChats.ts'
import type {Database} from '../database/Database.ts'
import {hasEnded, hostIds, readAllEvents, readAnswer, readEvent} from '../events/eventRecords.ts'
import {buildPendingEventsTimestamp, saveEvent} from '../events/saveEvent.ts'
import {readInvite} from '../invites/inviteRecords.ts'
import {readSettings} from '../records/people.ts'

/**
 * Removes people from a user's personal events if they are hosts or were added there, and have never been
 * active.
 */
function removeInactivePeople(database: Database, fromUserId: string, userIds: readonly string[]) {
  for (const {event, eventId} of readAllEvents(database)) {
    if (event.communityId || event.ownerId !== fromUserId || hasEnded(event)) continue
    const activeIds = listActiveParticipants(database, eventId, {chatType: 'chatEvent'})
    const wasAdded = (id: string) =>
      hostIds(event).includes(id) || readAnswer(database, eventId, id)?.wasAdded === true
    const inactiveIds = userIds.filter(id => wasAdded(id) && !activeIds.has(id))
    if (inactiveIds.length === 0) continue
    const left = hostIds(event).filter(id => !inactiveIds.includes(id))
    const hostUserIds = Object.fromEntries(left.map(id => [id, true]))
    saveEvent(database, eventId, {...event, hostUserIds})
    database.write(
      Object.fromEntries(inactiveIds.map(id => [`eventAttendance/v2/${eventId}/${id}`, null])),
    )
  }
}

/** Deletes a user's invitations that others have not answered. */
function deleteUnansweredInvitations(
  database: Database,
  fromUserId: string,
  userIds: readonly string[],
  isSelected: (eventId: string | undefined) => boolean = () => true,
) {
  const changes: Record<string, unknown> = {}
  for (const userId of userIds) {
    for (const inviteId of Object.keys(readSettings(database, userId).personalInviteIds ?? {})) {
      const {eventId, owner} = readInvite(database, inviteId) ?? {}
      if (owner?.userId !== fromUserId || !isSelected(eventId)) continue
      changes[`userSettings/${userId}/personalInviteIds/${inviteId}`] = null
      if (!eventId || readAnswer(database, eventId, userId)?.going !== 'invited') continue
      changes[`eventAttendance/v2/${eventId}/${userId}`] = null
      Object.assign(changes, buildPendingEventsTimestamp(database, `userSettings/${userId}`))
    }
  }
  database.write(changes)
}

/**
 * Withdraws a user's unanswered invitations to people, and removes those people from the user's events unless
 * they have agreed to come.
 */
export function withdrawInvitations(
  database: Database,
  fromUserId: string,
  userIds: readonly string[],
) {
  deleteUnansweredInvitations(database, fromUserId, userIds)
  removeInactivePeople(database, fromUserId, userIds)
}

/** Deletes the unanswered invitations to a group's events that a banned user has sent. */
export function withdrawGuestInvitations(database: Database, groupId: string, userId: string) {
  const people = Object.keys(database.read<object>('userSettings') ?? {})
  deleteUnansweredInvitations(
    database,
    userId,
    people,
    (eventId = '') => readEvent(database, eventId)?.communityId === groupId,
  )
}

/** Removes the group from a user's personal events, and withdraws their open invitations to host events. */
export function withdrawCollaborations(database: Database, groupId: string, userId: string) {
  for (const {event, eventId} of readAllEvents(database)) {
    const {[groupId]: collaboration, ...others} = event.collaborators ?? {}
    const isOwnPlan = !event.communityId && event.ownerId === userId
    const isOpen = collaboration?.status === 'invited' && collaboration.createdBy === userId
    if (!collaboration || !(isOwnPlan || isOpen)) continue
    saveEvent(database, eventId, {...event, collaborators: others})
  }
}
