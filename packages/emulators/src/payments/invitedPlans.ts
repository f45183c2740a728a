import type {Database} from '../database/Database.ts'
import {readInvite} from '../invites/inviteRecords.ts'
import {readPermissions} from '../records/membership.ts'
import {readPlan} from './memberships.ts'

const planPath = (groupId: string, userId: string) =>
  `stripe/users/${userId}/invitedPlanIds/${groupId}`

export const readInvitedPlanId = (database: Database, groupId: string, userId: string) =>
  database.read<string>(planPath(groupId, userId))

/**
 * Remembers the plan that came with a leader's invitation. Whoever joined by it is offered that plan
 * first, also much later, and can buy it though others don't see it.
 */
export function storeInvitedPlan(database: Database, userId: string, inviteId: string) {
  const {communityId = '', membership, owner} = readInvite(database, inviteId) ?? {}
  const planId = membership?.membershipTierId
  if (!planId || !readPlan(database, communityId, planId)?.active) return
  if (!readPermissions(database, communityId, owner?.userId ?? '').admin) return
  database.write({[planPath(communityId, userId)]: planId})
}
