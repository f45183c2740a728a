import type {Database} from '../database/Database.ts'
import {readRoleMemberIds, readRoles} from '../records/membership.ts'

/** The roles whose holders need not pay, with those who hold them. */
export const readExemptRoles = (database: Database, groupId: string) =>
  readRoles(database, groupId)
    .filter(({benefits}) => benefits?.paidMembershipExempt)
    .map(({id}) => ({id, userIds: new Set(readRoleMemberIds(database, groupId, id))}))

export const isExempt = (database: Database, groupId: string, userId: string) =>
  readExemptRoles(database, groupId).some(({userIds}) => userIds.has(userId))

/** Whoever is exempt, and never had a plan or a trial: they will hear when that ends. */
export const exemptPath = (groupId: string, userId: string) =>
  `memberships/exempt/${groupId}/${userId}`
