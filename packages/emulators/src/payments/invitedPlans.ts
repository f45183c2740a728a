import type {Database} from '../database/Database.ts'
import {readInvite, readInviteStart} from '../invites/inviteRecords.ts'
import {readPermissions, wasRemovedSince} from '../records/membership.ts'
import {readPlan} from './memberships.ts'
import {invitedPlanPath} from './paymentRecords.ts'

export const readInvitedPlanId = (database: Database, groupId: string, userId: string) =>
  database.read<string>(invitedPlanPath(groupId, userId))

/**
 * Stores the plan of a leader's invitation. The user is offered that plan first from then on, and can buy it
 * even if it is hidden, until a leader removes them from the group.
 */
export function storeInvitedPlan(database: Database, userId: string, inviteId: string) {
  const {communityId = '', membership, owner} = readInvite(database, inviteId) ?? {}
  const planId = membership?.membershipTierId
  if (!planId || !readPlan(database, communityId, planId)?.active) return
  if (!readPermissions(database, communityId, owner?.userId ?? '').admin) return
  const createdAt = readInviteStart(database, inviteId) ?? 0
  if (wasRemovedSince(database, createdAt, {groupId: communityId, userId})) return
  database.write({[invitedPlanPath(communityId, userId)]: planId})
}
