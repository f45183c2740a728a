import {removeFromUnansweredChats} from '../chat/unansweredChats.ts'
import {removeFromBannedEvents} from '../events/leaveEvents.ts'
import {removeMemberAndNotify} from '../notifications/notifyOfMembers.ts'
import {cancelPurchases} from '../payments/buyMembership.ts'
import {notifyOfKeptPlaces} from '../payments/events/notifyOfKeptPlaces.ts'
import {closePlanRequest} from '../payments/memberships.ts'
import {recordRemoval, readPermissions} from '../records/membership.ts'
import {canReach} from '../records/contactRights.ts'
import type {World} from '../World.ts'
import {
  withdrawCollaborations,
  withdrawGuestInvitations,
  withdrawInvitations,
} from './withdrawInvitations.ts'

/** Takes somebody out of a group for good; or again, where they have come back since they were banned. */
export function banMember(world: World, groupId: string, userId: string, since?: number) {
  const {database} = world
  const hasLed = readPermissions(database, groupId, userId).admin === true
  // First, so that what they leave to others keeps nothing for them.
  database.write({
    [`communityBans/${groupId}/${userId}`]: since ?? Date.now(),
    // Once they are forgiven, nothing that they were given before lets them in.
    ...(since === undefined && recordRemoval(groupId, userId)),
  })
  const left = removeMemberAndNotify(world, groupId, userId, {isRemoved: true})
  // What is begun or offered would bring them back later.
  cancelPurchases(database, groupId, userId)
  database.write({
    [`communityProspects/${groupId}/${userId}`]: null,
    [`stripe/subscriptions/membershipPlanAssignments/${groupId}/${userId}`]: null,
    ...closePlanRequest(groupId, userId),
  })
  removeFromBannedEvents(world, groupId, userId)
  if (left) notifyOfKeptPlaces(world, groupId, userId)
  withdrawCollaborations(database, groupId, userId)
  withdrawGuestInvitations(database, groupId, userId)
  const members = Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {})
  const lost = members.filter(id => !canReach(database, userId, id))
  removeFromUnansweredChats(database, userId, (id, {communityId}) =>
    // What a leader has told some of the members stays theirs.
    communityId ? communityId === groupId && !hasLed : lost.includes(id),
  )
  withdrawInvitations(database, userId, lost)
}
