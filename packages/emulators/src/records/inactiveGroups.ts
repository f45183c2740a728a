import {isInactiveProfile} from '../../../components/src/model/groups/leaving/isInactiveProfile.ts'
import type {Database} from '../database/Database.ts'
import {readGroup} from './groups.ts'
import {isBanned, wasRemovedSince} from './membership.ts'

export const isGroupInactive = (database: Database, groupId: string) =>
  isInactiveProfile(readGroup(database, groupId) ?? {})

/** When an owner leaves, the ownership passes to the next leader, so the last one stays in the record. */
export const readLastLeader = (database: Database, groupId: string) =>
  database.read<string>(`communities/${groupId}/ownerId`) ?? ''

/**
 * Only the last leader can reactivate a group, because it has their payout account and its members'
 * records. Leaders who were removed or banned can't.
 */
export function canReactivateGroup(database: Database, groupId: string, userId: string) {
  if (!isGroupInactive(database, groupId) || readLastLeader(database, groupId) !== userId) {
    return false
  }
  const leftAt = database.readNumber(`communityAlumni/${groupId}/${userId}/timestampCreation`)
  return (
    !isBanned(database, groupId, userId) && !wasRemovedSince(database, leftAt, {groupId, userId})
  )
}
