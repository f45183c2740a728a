import type {Database} from '../database/Database.ts'
import {readInvite} from '../invites/inviteRecords.ts'
import {readPermissions} from '../records/membership.ts'
import {readPlan} from './memberships.ts'

const planPath = (groupId: string, userId: string) =>
  `stripe/users/${userId}/invitedPlanIds/${groupId}`

export const readInvitedPlanId = (database: Database, groupId: string, userId: string) =>
  database.read<string>(planPath(groupId, userId))

/**
 * Stores the plan of a leader's invitation. The user is offered that plan first from then on, and can buy it
 * even if it is hidden.
 */
export function storeInvitedPlan(database: Database, userId: string, inviteId: string) {
  const {communityId = '', membership, owner} = readInvite(database, inviteId) ?? {}
  const planId = membership?.membershipTierId
  if (!planId || !readPlan(database, communityId, planId)?.active) return
  if (!readPermissions(database, communityId, owner?.userId ?? '').admin) return
  database.write({[planPath(communityId, userId)]: planId})
}
