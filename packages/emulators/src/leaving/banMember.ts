import {endUnanswered} from '../chat/endUnanswered.ts'
import {banFromEvents} from '../events/leaveEvents.ts'
import {cancelPurchases} from '../payments/buyMembership.ts'
import {closePlanRequest} from '../payments/memberships.ts'
import {leaveGroup} from '../records/groupMembers.ts'
import {findMember} from '../records/membership.ts'
import {canReach} from '../records/reach.ts'
import type {World} from '../World.ts'

/** Takes somebody out of a group for good. */
export function banMember(world: World, groupId: string, userId: string, since = Date.now()) {
  const {database} = world
  // First, so that what they leave to others keeps nothing for them.
  database.write({[`communityBans/${groupId}/${userId}`]: since})
  leaveGroup(database, groupId, userId, {isRemoved: true})
  // What is begun or offered would bring them back later.
  cancelPurchases(database, groupId, userId)
  database.write({
    [`communityProspects/${groupId}/${userId}`]: null,
    [`stripe/subscriptions/membershipPlanAssignments/${groupId}/${userId}`]: null,
    ...closePlanRequest(groupId, userId),
  })
  banFromEvents(world, groupId, userId)
  endUnanswered(
    database,
    userId,
    (id, {communityId}) =>
      findMember(database, groupId, id) !== null &&
      (communityId ? communityId === groupId : !canReach(database, userId, id)),
  )
}
