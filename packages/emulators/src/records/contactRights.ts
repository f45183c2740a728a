import type {Database} from '../database/Database.ts'
import {isAdmitted} from './admission.ts'
import {hasBlockBetween} from './blocks.ts'
import {readGroup} from './groups.ts'
import {isBanned, readPermissions} from './membership.ts'
import {readSettings} from './people.ts'

const groupsOf = (database: Database, userId: string) =>
  Object.keys(readSettings(database, userId).communities ?? {})

/**
 * Whether both users are in the same group and `from` has access to it. `from` may then add the other user to
 * events and chats.
 */
export function sharesGroup(database: Database, from: string, to: string) {
  if (from === to || hasBlockBetween(database, from, to)) return false
  const shared = new Set(groupsOf(database, from))
  return groupsOf(database, to).some(
    groupId =>
      shared.has(groupId) &&
      (isAdmitted(database, groupId, from) ||
        readPermissions(database, groupId, from).admin === true),
  )
}

/** Non-members can message a group's leaders and reps, unless they are banned. */
const canAskRep = (database: Database, groupId: string, from: string, to: string) =>
  readGroup(database, groupId)?.ambassadorUserIds?.[to] === true &&
  !isBanned(database, groupId, from)

/** Leaders and group reps can message users whose join request is pending. */
const isReviewingJoinRequest = (database: Database, from: string, to: string) =>
  Object.keys(readSettings(database, to).prospectiveCommunities ?? {}).some(
    groupId =>
      readGroup(database, groupId)?.ambassadorUserIds?.[from] === true &&
      database.read(`communityProspects/${groupId}/${to}/status`) === 'pending',
  )

/**
 * Members of the same group can message each other. Anybody can message leaders and group reps, and
 * these can message users who ask to join.
 */
export const canContact = (database: Database, from: string, to: string) =>
  sharesGroup(database, from, to) ||
  (from !== to &&
    !hasBlockBetween(database, from, to) &&
    (isReviewingJoinRequest(database, from, to) ||
      groupsOf(database, to).some(groupId => canAskRep(database, groupId, from, to))))

/** Users who already share a chat can continue it; otherwise `canContact` decides. */
export const canMessage = (database: Database, from: string, to: string) =>
  canContact(database, from, to) ||
  (!hasBlockBetween(database, from, to) && database.read(`chatLookup/${to}/${from}`) !== null)
