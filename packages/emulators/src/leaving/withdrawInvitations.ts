import {listActiveParticipants} from '../chat/unansweredChats.ts'
import type {Database} from '../database/Database.ts'
import {hasEnded, hostIds, readAllEvents, readAnswer, readEvent} from '../events/eventRecords.ts'
import {touchPendingEvents, saveEvent} from '../events/saveEvent.ts'
import {readInvite} from '../invites/inviteRecords.ts'
import {readSettings} from '../records/people.ts'

/** Nobody stays a host in a plan of somebody's own to which they have never said a word. */
function removeInactiveHosts(database: Database, fromUserId: string, userIds: readonly string[]) {
  for (const {event, eventId} of readAllEvents(database)) {
    if (event.communityId || event.ownerId !== fromUserId || hasEnded(event)) continue
    const speakers = listActiveParticipants(database, eventId, {chatType: 'chatEvent'})
    const silent = hostIds(event).filter(id => userIds.includes(id) && !speakers.has(id))
    if (silent.length === 0) continue
    const left = hostIds(event).filter(id => !silent.includes(id))
    const hostUserIds = Object.fromEntries(left.map(id => [id, true]))
    saveEvent(database, eventId, {...event, hostUserIds})
    database.write(
      Object.fromEntries(silent.map(id => [`eventAttendance/v2/${eventId}/${id}`, null])),
    )
  }
}

/** What one person has asked others, who have not answered. */
function deleteUnansweredInvitations(
  database: Database,
  fromUserId: string,
  userIds: readonly string[],
  isOver: (eventId: string | undefined) => boolean = () => true,
) {
  const changes: Record<string, unknown> = {}
  for (const userId of userIds) {
    for (const inviteId of Object.keys(readSettings(database, userId).personalInviteIds ?? {})) {
      const {eventId, owner} = readInvite(database, inviteId) ?? {}
      if (owner?.userId !== fromUserId || !isOver(eventId)) continue
      changes[`userSettings/${userId}/personalInviteIds/${inviteId}`] = null
      if (!eventId || readAnswer(database, eventId, userId)?.going !== 'invited') continue
      changes[`eventAttendance/v2/${eventId}/${userId}`] = null
      Object.assign(changes, touchPendingEvents(database, `userSettings/${userId}`))
    }
  }
  database.write(changes)
}

/** Takes back what one person has asked others, and made of them. */
export function withdrawInvitations(
  database: Database,
  fromUserId: string,
  userIds: readonly string[],
) {
  deleteUnansweredInvitations(database, fromUserId, userIds)
  removeInactiveHosts(database, fromUserId, userIds)
}

/** Nobody is a guest of a group by the word alone of whom it has banned. */
export function withdrawGuestInvitations(database: Database, groupId: string, userId: string) {
  const people = Object.keys(database.read<object>('userSettings') ?? {})
  deleteUnansweredInvitations(
    database,
    userId,
    people,
    (eventId = '') => readEvent(database, eventId)?.communityId === groupId,
  )
}

/** A group no longer holds what somebody plans, nor is it asked to. */
export function withdrawCollaborations(database: Database, groupId: string, userId: string) {
  for (const {event, eventId} of readAllEvents(database)) {
    const {[groupId]: asked, ...others} = event.collaborators ?? {}
    const isOwnPlan = !event.communityId && event.ownerId === userId
    const isOpen = asked?.status === 'invited' && asked.createdBy === userId
    if (!asked || !(isOwnPlan || isOpen)) continue
    saveEvent(database, eventId, {...event, collaborators: others})
  }
}
