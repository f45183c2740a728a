import type {FollowUp} from '../World.ts'
import {eventEnd, holdingGroupIds, readAllEvents} from './eventRecords.ts'
import {isForRoles} from './eventRights.ts'

/** Whoever is given a role, or loses it, has other events from then on: open lists ask again. */
export const followRoleEvents: FollowUp = ({database}, paths) => {
  const changed = paths.filter(([area]) => area === 'communityRoleMembers')
  if (changed.length === 0) return
  const now = Date.now()
  const groupIds = readAllEvents(database)
    .filter(({event}) => isForRoles(event) && !event.isDraft && eventEnd(event) > now)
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
