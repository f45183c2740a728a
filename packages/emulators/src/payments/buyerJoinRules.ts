import {FunctionError} from '../FunctionError.ts'
import {
  findInvite,
  findInvitedRole,
  requireActiveGroup,
  requireCanJoin,
  requireNotBanned,
} from '../invites/joinRules.ts'
import type {Call, Invite} from '../invites/joinRules.ts'
import {readGroup} from '../records/groups.ts'
import type {World} from '../World.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {readAssignedPlanId} from './paymentRecords.ts'

type Purchase = Pick<MembershipPurpose, 'communityId' | 'inviteId' | 'planId' | 'userId'>

/**
 * Buyers need the same permission to join as other users. A plan assigned by an admin counts as an
 * invitation.
 */
export function requireBuyerCanJoin(
  call: Call,
  {communityId: groupId, planId, userId}: Purchase,
  invite: Invite | null = null,
) {
  const profile = readGroup(call.world.database, groupId)
  if (!profile) throw new FunctionError('not-found', 'There is no such group')
  const isAssigned = readAssignedPlanId(call.world.database, groupId, userId) === planId
  if (!isAssigned) {
    requireCanJoin(call, {groupId, invite, profile, userId})
    return
  }
  requireNotBanned(call, groupId, userId)
  requireActiveGroup(call, groupId)
}

/** A payment can succeed long after the purchase, so the invitation is checked again. */
const recheckInvite = (world: World, purchase: Purchase) => {
  const call: Call = {person: null, world}
  const {communityId: groupId, inviteId, userId} = purchase
  return {call, invite: findInvite({inviteId}, call, groupId, userId)}
}

export function canBuyerJoin(world: World, purchase: Purchase) {
  const {call, invite} = recheckInvite(world, purchase)
  try {
    requireBuyerCanJoin(call, purchase, invite)
    return true
  } catch (error) {
    if (error instanceof FunctionError) return false
    throw error
  }
}

/** The role that the buyer's invitation grants. */
export function findInvitedRoleOfBuyer(world: World, purchase: Purchase) {
  const {call, invite} = recheckInvite(world, purchase)
  return findInvitedRole(call, purchase.communityId, purchase.userId, invite)
}
