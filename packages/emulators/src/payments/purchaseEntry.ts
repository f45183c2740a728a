import {FunctionError} from '../FunctionError.ts'
import {
  findInvite,
  findInvitedRole,
  requireActiveGroup,
  requireCanEnter,
  requireWelcome,
} from '../invites/entry.ts'
import type {Call, Invite} from '../invites/entry.ts'
import {readGroup} from '../records/groups.ts'
import type {World} from '../World.ts'
import type {MembershipPurpose} from './buyMembership.ts'
import {readAssignedPlanId} from './paymentRecords.ts'

type Purchase = Pick<MembershipPurpose, 'communityId' | 'inviteId' | 'planId' | 'userId'>

/** Who buys a plan is let in as everybody is; an admin's assignment is an invitation. */
export function requireBuyerEntry(
  call: Call,
  {communityId: groupId, planId, userId}: Purchase,
  invite: Invite | null = null,
) {
  const profile = readGroup(call.world.database, groupId)
  if (!profile) throw new FunctionError('not-found', 'There is no such group')
  const isAssigned = readAssignedPlanId(call.world.database, groupId, userId) === planId
  if (!isAssigned) {
    requireCanEnter(call, {groupId, invite, profile, userId})
    return
  }
  requireWelcome(call, groupId, userId)
  requireActiveGroup(call, groupId)
}

/** A payment may come long after its purchase: what the invitation is worth is asked when it comes. */
const askAgain = (world: World, purchase: Purchase) => {
  const call: Call = {person: null, world}
  const {communityId: groupId, inviteId, userId} = purchase
  return {call, invite: findInvite({inviteId}, call, groupId, userId)}
}

export function isBuyerWelcome(world: World, purchase: Purchase) {
  const {call, invite} = askAgain(world, purchase)
  try {
    requireBuyerEntry(call, purchase, invite)
    return true
  } catch (error) {
    if (error instanceof FunctionError) return false
    throw error
  }
}

/** The role that the buyer was invited to. */
export function findBroughtRole(world: World, purchase: Purchase) {
  const {call, invite} = askAgain(world, purchase)
  return findInvitedRole(call, purchase.communityId, purchase.userId, invite)
}
