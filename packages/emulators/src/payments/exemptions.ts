import type {Database} from '../database/Database.ts'
import {readRoleMemberIds, readRoles} from '../records/membership.ts'

/** The roles that exempt from membership fees, with their members. */
export const readExemptRoles = (database: Database, groupId: string) =>
  readRoles(database, groupId)
    .filter(({benefits}) => benefits?.paidMembershipExempt)
    .map(({id}) => ({id, userIds: new Set(readRoleMemberIds(database, groupId, id))}))

export const isExempt = (database: Database, groupId: string, userId: string) =>
  readExemptRoles(database, groupId).some(({userIds}) => userIds.has(userId))

/** Marks exempt users who never had a plan or a trial, so that they are notified when the exemption ends. */
export const exemptPath = (groupId: string, userId: string) =>
  `memberships/exempt/${groupId}/${userId}`
