import type {Database} from '../database/Database.ts'
import {hasRole, readRoleMemberIds, readRoles} from '../records/membership.ts'

const listExemptRoles = (database: Database, groupId: string) =>
  readRoles(database, groupId).filter(({benefits}) => benefits?.paidMembershipExempt)

/** The roles that exempt from membership fees, with their members. */
export const readExemptRoles = (database: Database, groupId: string) =>
  listExemptRoles(database, groupId).map(({id}) => ({
    id,
    userIds: new Set(readRoleMemberIds(database, groupId, id)),
  }))

export const isExempt = (database: Database, groupId: string, userId: string) =>
  listExemptRoles(database, groupId).some(({id}) => hasRole(database, groupId, id, userId))

/** Marks exempt users who never had a plan or a trial, so that they are notified when the exemption ends. */
export const exemptPath = (groupId: string, userId: string) =>
  `memberships/exempt/${groupId}/${userId}`
