import type {Database, Path} from '../database/Database.ts'
import {removeItemsOfHiddenEvents} from '../notifications/inbox.ts'
import {getsRefund} from '../payments/events/eventHolds.ts'
import {findMember, readRoleMemberIds} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {
  hasEnded,
  hostingGroupIds,
  hostIds,
  readAllEvents,
  readAnswer,
  readAttendance,
  readEvent,
} from './eventRecords.ts'
import type {Attendance, EventRecord} from './eventRecords.ts'
import {hasEventRole, isForRoles, canEditAllEvents} from './eventRights.ts'
import {keepsPlace} from './prices.ts'
import {notifyRemovedGuest} from './notifyOfEvent.ts'

const formerHoldersList = 'formerRoleHolders'

/** Before-write hook: records who loses a role, since the trigger can't read the former holders any more. */
export function storeFormerRoleHolders(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
): Record<string, true> {
  const former: Record<string, true> = {}
  for (const [[area, groupId, roleId, userId], value] of changes) {
    if (area !== 'communityRoleMembers' || !groupId || !roleId) continue
    const isHolder = userId && database.read(`${area}/${groupId}/${roleId}/${userId}`) !== null
    const single = isHolder ? [userId] : []
    const formerIds = userId ? single : readRoleMemberIds(database, groupId, roleId)
    const present = userId ? {[userId]: value} : Object(value)
    for (const id of formerIds)
      if (!present[id]) former[`${formerHoldersList}/${groupId}/${roleId}/${id}`] = true
  }
  return former
}

/** Whether the user attended a past event. They keep access to it, unlike people who were only interested. */
const hasAttended = (event: EventRecord, {going}: Attendance) => going === 'yes' && hasEnded(event)

/**
 * Removes a user who has lost a role from the events for it, except for paid or used places. Users who were
 * invited and have not answered yet stay invited.
 */
function removeFromRoleEvents(world: World, [, groupId = '', roleId = '', userId = '']: Path) {
  const {database} = world
  database.write({[`${formerHoldersList}/${groupId}/${roleId}/${userId}`]: null})
  // `leaveEvents.ts` handles people who have left the group.
  if (!findMember(database, groupId, userId)) return
  for (const {event, eventId} of readAllEvents(database)) {
    if (event.communityId !== groupId || !event.roleIds?.[roleId]) continue
    if (hasEventRole(database, event, userId) || hostIds(event).includes(userId)) continue
    const answer = readAnswer(database, eventId, userId)
    if (!answer || hasAttended(event, answer)) continue
    const {going} = answer
    if (going !== 'yes' && going !== 'maybe') continue
    if (keepsPlace(database, event, {answer, userId})) continue
    database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null})
    if (going === 'yes') notifyRemovedGuest(world, {...event, eventId}, userId, {isRefunded: false})
  }
}

const listEventsForRoles = (database: Database, roles: ReadonlySet<string>) =>
  readAllEvents(database)
    .filter(({event: {roleIds = {}}}) => Object.keys(roleIds).some(roleId => roles.has(roleId)))
    .map(({eventId}) => eventId)

const permissionGuestsList = 'guestsByRight'

/** Whether a write may end somebody's permission to edit the group's events. */
const affectsPermissions = ([area = '', groupId, , field]: Path) =>
  !!groupId &&
  (area === 'communityRoles' ||
    area === 'communityRoleMembers' ||
    (area === 'communityMembers' && field === 'isLead'))

/**
 * Before-write hook: records who attends an event for roles only thanks to the permission to edit all of the
 * group's events.
 */
export function storeGuestsByPermission(
  database: Database,
  changes: readonly (readonly [Path, unknown])[],
): Record<string, true> {
  const guestPaths: Record<string, true> = {}
  const groupIds = new Set(changes.flatMap(([path]) => (affectsPermissions(path) ? path[1] : [])))
  if (groupIds.size === 0) return guestPaths
  const editors = new Map<string, boolean>()
  const canEditAll = (groupId: string, userId: string) => {
    const key = `${groupId}/${userId}`
    const isEditor = editors.get(key) ?? canEditAllEvents(database, groupId, userId)
    editors.set(key, isEditor)
    return isEditor
  }
  for (const {event, eventId} of readAllEvents(database)) {
    const {communityId = ''} = event
    if (!groupIds.has(communityId) || !isForRoles(event)) continue
    for (const [userId, answer] of Object.entries(readAttendance(database, eventId))) {
      if (hasAttended(event, answer)) continue
      if (!canEditAll(communityId, userId) || hasEventRole(database, event, userId)) continue
      guestPaths[`${permissionGuestsList}/${eventId}/${userId}`] = true
    }
  }
  return guestPaths
}

/**
 * Removes a user who has lost that permission from an event for roles, with a refund. Users who were invited,
 * or have checked in, stay.
 */
function removeFormerEditorFromEvent(world: World, [, eventId = '', userId = '']: Path) {
  const {database} = world
  database.write({[`${permissionGuestsList}/${eventId}/${userId}`]: null})
  const [event, answer] = [readEvent(database, eventId), readAnswer(database, eventId, userId)]
  const {communityId = ''} = event ?? {}
  // `leaveEvents.ts` handles people who have left the group.
  if (!event || !answer || !findMember(database, communityId, userId)) return
  const {checkedIn, going, wasInvited} = answer
  if (going === 'invited' || wasInvited || checkedIn || hostIds(event).includes(userId)) return
  if (hasEventRole(database, event, userId) || canEditAllEvents(database, communityId, userId))
    return
  const isRefunded = getsRefund(database, {...event, eventId}, userId)
  database.write({[`eventAttendance/v2/${eventId}/${userId}`]: null})
  if (going === 'yes' && !event.canceled) {
    notifyRemovedGuest(world, {...event, eventId}, userId, {isRefunded})
  }
}

/**
 * Removes former role holders from events. Also makes clients reload their event lists, since the changed
 * roles may give access to other events.
 */
export const onRoleHoldersChanged: DatabaseTrigger = (world, paths) => {
  const {database} = world
  const lostRoleIds = new Set(
    paths.flatMap(path =>
      path[0] === formerHoldersList && database.get(path) ? (path[2] ?? []) : [],
    ),
  )
  for (const path of paths) {
    if (path[0] === formerHoldersList && path.length === 4 && database.get(path))
      removeFromRoleEvents(world, path)
    if (path[0] === permissionGuestsList && path.length === 3 && database.get(path)) {
      removeFormerEditorFromEvent(world, path)
    }
  }
  if (lostRoleIds.size > 0) {
    removeItemsOfHiddenEvents(database, listEventsForRoles(database, lostRoleIds))
  }
  const changed = paths.filter(([area]) => area === 'communityRoleMembers')
  if (changed.length === 0) return
  const now = Date.now()
  const groupIds = readAllEvents(database)
    .filter(({event}) => isForRoles(event) && !event.isDraft && !hasEnded(event, now))
    .filter(({event: {communityId, roleIds = {}}}) =>
      changed.some(
        // The id of a deleted role stays in the event.
        ([, groupId, roleId]) => groupId === communityId && (!roleId || roleId in roleIds),
      ),
    )
    .flatMap(({event}) => hostingGroupIds(event))
  database.write(
    Object.fromEntries(
      groupIds.map(groupId => [`communityProfiles/${groupId}/latestEventCreationTimestamp`, now]),
    ),
  )
}
