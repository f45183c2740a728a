import {removeFromUnansweredChats} from '../chat/unansweredChats.ts'
import {removeBannedUserFromEvents} from '../events/leaveEvents.ts'
import {removeMemberAndNotify} from '../notifications/notifyOfMembers.ts'
import {cancelPurchases} from '../payments/buyMembership.ts'
import {notifyOfKeptPlaces} from '../payments/events/notifyOfKeptPlaces.ts'
import {buildPlanRequestRemoval} from '../payments/memberships.ts'
import {invitedPlanPath} from '../payments/paymentRecords.ts'
import {buildRemovalRecord, readPermissions} from '../records/membership.ts'
import {canContact} from '../records/contactRights.ts'
import type {World} from '../World.ts'
import {
  withdrawCollaborations,
  withdrawGuestInvitations,
  withdrawInvitations,
} from './withdrawInvitations.ts'

/**
 * Bans a user from a group and removes them. With `since`, applies an earlier ban to a user who has come back
 * with another account.
 */
export function banMember(world: World, groupId: string, userId: string, since?: number) {
  const {database} = world
  const hasLed = readPermissions(database, groupId, userId).admin === true
  // Written first, so that handing over the user's events doesn't keep a place for them.
  database.write({
    [`communityBans/${groupId}/${userId}`]: since ?? Date.now(),
    // Earlier invitations and roles stay invalid if the ban is lifted.
    ...(since === undefined && buildRemovalRecord(groupId, userId)),
  })
  const left = removeMemberAndNotify(world, groupId, userId, {isRemoved: true})
  // Unfinished purchases and offered plans would make them a member again.
  cancelPurchases(database, groupId, userId)
  database.write({
    [`communityProspects/${groupId}/${userId}`]: null,
    [`stripe/subscriptions/membershipPlanAssignments/${groupId}/${userId}`]: null,
    [invitedPlanPath(groupId, userId)]: null,
    ...buildPlanRequestRemoval(groupId, userId),
  })
  removeBannedUserFromEvents(world, groupId, userId)
  if (left) notifyOfKeptPlaces(world, groupId, userId)
  withdrawCollaborations(database, groupId, userId)
  withdrawGuestInvitations(database, groupId, userId)
  const members = Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {})
  const unreachableIds = members.filter(id => !canContact(database, userId, id))
  removeFromUnansweredChats(database, userId, (id, {communityId}) =>
    // Members keep the topics that a leader has started with them.
    communityId ? communityId === groupId && !hasLed : unreachableIds.includes(id),
  )
  withdrawInvitations(database, userId, unreachableIds)
}
