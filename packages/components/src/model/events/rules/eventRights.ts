import type {RolePermissions} from '@/model/roles/roleRecords'
import {
  type EventAttendance,
  type EventAttendanceRecord,
  EventCollaboratorStatus,
  type EventRecord,
  RsvpStatus,
} from '../eventRecords'

type Maybe<Value> = Value | null | undefined

export const SharedRoleUtils = {
  HasAnyRole: (heldRoleIds: ReadonlySet<string>, roleIds: readonly string[]) =>
    roleIds.some(roleId => heldRoleIds.has(roleId)),
}

/** The event's own group, followed by the co-hosting ones. */
export const CommunityIds = (event: Maybe<EventRecord>) => {
  const partners = Object.entries(event?.collaborators ?? {})
    .filter(([, {status}]) => status === EventCollaboratorStatus.ACCEPTED)
    .map(([communityId]) => communityId)
  return [...new Set([event?.communityId ?? '', ...partners])].filter(Boolean)
}

export const IsPersonalEvent = (event: Maybe<EventRecord>) => !!event && !event.communityId

/** Restricted to roles, even if none is selected. */
export const IsPrivateEvent = (event: Maybe<EventRecord>) => !!event?.roleIds

/** Whether the event is open to the user, so that its page shows everything. */
export const HasReadPermissions = (
  event: Maybe<EventRecord>,
  attendance: Maybe<EventAttendanceRecord>,
  communityIds: readonly string[],
  roleIds: ReadonlySet<string>,
) => {
  if (!event) return false
  const roles = Object.entries(event.roleIds ?? {})
  // Any entry restricts the event, but only entries with the value true give access.
  if (roles.length) {
    const admitted = roles.filter(([, isAdmitted]) => isAdmitted).map(([roleId]) => roleId)
    return SharedRoleUtils.HasAnyRole(roleIds, admitted)
  }
  if (!event.communityId) {
    return (attendance?.going ?? RsvpStatus.NONE) !== RsvpStatus.NONE || !!attendance?.hosting
  }
  const groups = [event.communityId, ...Object.keys(event.collaborators ?? {})]
  return groups.some(communityId => communityIds.includes(communityId))
}

/** Whether the user manages the event. `permissions` are the user's in the event's group. */
export const HasOwnerPermissions = ({
  event: {hostUserIds, ownerId},
  permissions,
  userId,
}: {
  communityId?: string
  event: EventRecord
  permissions: RolePermissions | null | undefined
  userId: string
}) =>
  !!userId &&
  (userId === ownerId ||
    !!hostUserIds?.[userId] ||
    !!permissions?.admin ||
    !!permissions?.eventsWrite)

/** Whether a registration type is closed or full. */
export const IsRegistrationClosed = (
  event: Maybe<EventRecord>,
  attendance: Maybe<EventAttendance>,
  registrationTypeId = '',
) => {
  if (!event) return true
  const {cap, closed} = event.registrationTypes?.[registrationTypeId] ?? {}
  if (closed || !cap) return !!closed
  let taken = 0
  for (const answer of Object.values(attendance ?? {})) {
    if (answer.going !== RsvpStatus.GOING || answer.registrationTypeId !== registrationTypeId)
      continue
    taken += 1 + Object.values(answer.guests ?? {}).filter(Boolean).length
  }
  return taken >= cap
}
