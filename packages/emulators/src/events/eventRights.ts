import type {Database} from '../database/Database.ts'
import {findMember, isBanned, readPermissions, readRoleMemberIds} from '../records/membership.ts'
import type {Person} from '../signIn/Accounts.ts'
import {holdingGroupIds, hostIds, readAnswer} from './eventRecords.ts'
import type {EventRecord} from './eventRecords.ts'

/** A group's event is hosted by its members: whoever leaves hands it over. */
const isHost = (database: Database, event: EventRecord, userId: string) =>
  (event.ownerId === userId || hostIds(event).includes(userId)) &&
  (!event.communityId || findMember(database, event.communityId, userId) !== null)

export function canEditEvent(database: Database, event: EventRecord, person: Person | null) {
  if (!person) return false
  if (person.claims.admin === true || isHost(database, event, person.userId)) return true
  if (!event.communityId) return false
  const granted = readPermissions(database, event.communityId, person.userId)
  return Boolean(granted.admin || granted.eventsWrite)
}

/** Any role at all restricts an event; only those ticked admit. */
export const isForRoles = ({roleIds}: EventRecord) => Object.keys(roleIds ?? {}).length > 0

const holdsRole = (database: Database, {communityId = '', roleIds = {}}: EventRecord, id: string) =>
  Object.keys(roleIds).some(
    roleId => roleIds[roleId] && readRoleMemberIds(database, communityId, roleId).includes(id),
  )

/** Those for whom an event is held: they find it in their lists and see who comes. */
export function isEventFor(database: Database, eventId: string, event: EventRecord, id: string) {
  if (isHost(database, event, id)) return true
  if (event.communityId && isBanned(database, event.communityId, id)) return false
  if (isForRoles(event)) return holdsRole(database, event, id)
  return (
    holdingGroupIds(event).some(groupId => findMember(database, groupId, id)) ||
    readAnswer(database, eventId, id) !== null
  )
}

/** Events are passed on as links: whoever has the id may look, unless it is for some roles only. */
export function canReadEvent(
  database: Database,
  eventId: string,
  event: EventRecord,
  person: Person | null,
) {
  if (canEditEvent(database, event, person)) return true
  if (event.isDraft) return false
  if (!isForRoles(event)) return true
  return person !== null && isEventFor(database, eventId, event, person.userId)
}

export function canReadAttendance(
  database: Database,
  eventId: string,
  event: EventRecord,
  person: Person | null,
) {
  if (!person || event.isDraft) return false
  if (isEventFor(database, eventId, event, person.userId)) return true
  if (isForRoles(event)) return false
  // A personal event has no group whose members could be asked for.
  return person.claims.admin === true || (!event.communityId && !person.isAnonymous)
}
