import type {Database, Path} from '../database/Database.ts'
import {getsRefund} from '../payments/events/eventHolds.ts'
import {findMember, readRoleMemberIds} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {
  hasEnded,
  holdingGroupIds,
  hostIds,
  readAllEvents,
  readAnswer,
  readAttendance,
  readEvent,
} from './eventRecords.ts'
import type {Attendance, EventRecord} from './eventRecords.ts'
import {holdsRole, isForRoles, runsEvents} from './eventRights.ts'
import {keepsPlace} from './prices.ts'
import {notifyRemovedGuests} from './notifyOfEvent.ts'

const list = 'formerRoleHolders'

/** Who stands in a role's list until this write: afterwards nobody could tell. */
export function storeFormerRoleHolders(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
): Record<string, true> {
  const former: Record<string, true> = {}
  for (const [[area, groupId, roleId, userId], value] of changes) {
    if (area !== 'communityRoleMembers' || !groupId || !roleId) continue
    const isHolder = userId && database.read(`${area}/${groupId}/${roleId}/${userId}`) !== null
    const single = isHolder ? [userId] : []
    const known = userId ? single : readRoleMemberIds(database, groupId, roleId)
    const present = userId ? {[userId]: value} : Object(value)
    for (const id of known) if (!present[id]) former[`${list}/${groupId}/${roleId}/${id}`] = true
  }
  return former
}

/** Who was at an event keeps what they have seen; who had only thought of it does not. */
const wasThere = (event: EventRecord, {going}: Attendance) => going === 'yes' && hasEnded(event)

/**
 * What a group holds for some of its roles ends with the role, but for places that are paid or used. Who
 * was asked by name, and has not answered yet, stays invited.
 */
function leaveRoleEvents(world: World, [, groupId = '', roleId = '', userId = '']: Path) {
  const {database} = world
  database.write({[`${list}/${groupId}/${roleId}/${userId}`]: null})
  // Whoever has left the group has lost all of this with it.
  if (!findMember(database, groupId, userId)) return
  for (const {event, eventId} of readAllEvents(database)) {
    if (event.communityId !== groupId || !event.roleIds?.[roleId]) continue
    if (holdsRole(database, event, userId) || hostIds(event).includes(userId)) continue
    const answer = readAnswer(database, eventId, userId)
    if (!answer || wasThere(event, answer)) continue
    const {going} = answer
    if (going !== 'yes' && going !== 'maybe') continue
    if (keepsPlace(database, event, {answer, userId})) continue
    database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null})
    if (going === 'yes')
      notifyRemovedGuests(world, {...event, eventId}, userId, {isRefunded: false})
  }
}

const guests = 'guestsByRight'

/** Whether a write may take from a member to run the group's events. */
const isAboutRights = ([area = '', groupId, , field]: Path) =>
  !!groupId &&
  (area === 'communityRoles' ||
    area === 'communityRoleMembers' ||
    (area === 'communityMembers' && field === 'isLead'))

/** Who until this write is at an event for others because they run all of the group's. */
export function storeGuestsByPermission(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
): Record<string, true> {
  const marks: Record<string, true> = {}
  const groupIds = new Set(changes.flatMap(([path]) => (isAboutRights(path) ? path[1] : [])))
  if (groupIds.size === 0) return marks
  const known = new Map<string, boolean>()
  const runsAll = (groupId: string, userId: string) => {
    const key = `${groupId}/${userId}`
    const isEditor = known.get(key) ?? runsEvents(database, groupId, userId)
    known.set(key, isEditor)
    return isEditor
  }
  for (const {event, eventId} of readAllEvents(database)) {
    const {communityId = ''} = event
    if (!groupIds.has(communityId) || !isForRoles(event)) continue
    for (const [userId, answer] of Object.entries(readAttendance(database, eventId))) {
      if (wasThere(event, answer)) continue
      if (!runsAll(communityId, userId) || holdsRole(database, event, userId)) continue
      marks[`${guests}/${eventId}/${userId}`] = true
    }
  }
  return marks
}

/**
 * With the right goes what they saw by it alone, and the money comes back. Who was asked by name, or has
 * used their place already, stays.
 */
function leaveAsFormerEditor(world: World, [, eventId = '', userId = '']: Path) {
  const {database} = world
  database.write({[`${guests}/${eventId}/${userId}`]: null})
  const [event, answer] = [readEvent(database, eventId), readAnswer(database, eventId, userId)]
  const {communityId = ''} = event ?? {}
  // Whoever has left the group has lost all of this with it.
  if (!event || !answer || !findMember(database, communityId, userId)) return
  const {checkedIn, going, wasInvited} = answer
  if (going === 'invited' || wasInvited || checkedIn || hostIds(event).includes(userId)) return
  if (holdsRole(database, event, userId) || runsEvents(database, communityId, userId)) return
  const isRefunded = getsRefund(database, {...event, eventId}, userId)
  database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null})
  if (going === 'yes' && !event.canceled) {
    notifyRemovedGuests(world, {...event, eventId}, userId, {isRefunded})
  }
}

/** Whoever is given a role, or loses it, has other events from then on: open lists ask again. */
export const onRoleHoldersChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  for (const path of paths) {
    if (path[0] === list && path.length === 4 && database.get(path)) leaveRoleEvents(world, path)
    if (path[0] === guests && path.length === 3 && database.get(path)) {
      leaveAsFormerEditor(world, path)
    }
  }
  const changed = paths.filter(([area]) => area === 'communityRoleMembers')
  if (changed.length === 0) return
  const now = Date.now()
  const groupIds = readAllEvents(database)
    .filter(({event}) => isForRoles(event) && !event.isDraft && !hasEnded(event, now))
    .filter(({event: {communityId, roleIds = {}}}) =>
      changed.some(
        ([, groupId, roleId]) => groupId === communityId && (!roleId || roleIds[roleId]),
      ),
    )
    .flatMap(({event}) => holdingGroupIds(event))
  database.write(
    Object.fromEntries(
      groupIds.map(groupId => [`communityProfiles/${groupId}/latestEventCreationTimestamp`, now]),
    ),
  )
}
