import {isInactiveProfile} from '../../../components/src/model/groups/leaving/isInactiveProfile.ts'
import type {Database} from '../database/Database.ts'
import {readGroup} from './groups.ts'
import {isBanned, wasRemovedSince} from './membership.ts'

export const isGroupInactive = (database: Database, groupId: string) =>
  isInactiveProfile(readGroup(database, groupId) ?? {})

/** Each owner who leaves hands the group on: the last one stays in its record. */
export const readLastLeader = (database: Database, groupId: string) =>
  database.read<string>(`communities/${groupId}/ownerId`) ?? ''

/**
 * A resting group waits for one person, whose payout account and members' records it has. Whoever was put out
 * of it doesn't come back to lead it.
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
