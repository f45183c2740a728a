import type {Database} from '../database/Database.ts'
import {isAdmitted} from './admission.ts'
import {hasBlockBetween} from './blocks.ts'
import {readGroup} from './groups.ts'
import {isBanned, readPermissions} from './membership.ts'
import {readSettings} from './people.ts'

const groupsOf = (database: Database, userId: string) =>
  Object.keys(readSettings(database, userId).communities ?? {})

/** Members of one group may bring each other into what they plan, once it is open to them. */
export function isAcquainted(database: Database, from: string, to: string) {
  if (from === to || hasBlockBetween(database, from, to)) return false
  const shared = new Set(groupsOf(database, from))
  return groupsOf(database, to).some(
    groupId =>
      shared.has(groupId) &&
      (isAdmitted(database, groupId, from) ||
        readPermissions(database, groupId, from).admin === true),
  )
}

/** Whoever represents a group answers people from outside, but for those who were banned from it. */
const isRepFor = (database: Database, groupId: string, from: string, to: string) =>
  readGroup(database, groupId)?.ambassadorUserIds?.[to] === true &&
  !isBanned(database, groupId, from)

/** Whoever decides about a request to join may ask or explain something before. */
const hasAskedToJoin = (database: Database, from: string, to: string) =>
  Object.keys(readSettings(database, to).prospectiveCommunities ?? {}).some(
    groupId =>
      readGroup(database, groupId)?.ambassadorUserIds?.[from] === true &&
      database.read(`communityProspects/${groupId}/${to}/status`) === 'pending',
  )

/**
 * Members of one group write to each other, and anybody to those who represent a group; these also to
 * whoever asks to join it.
 */
export const canReach = (database: Database, from: string, to: string) =>
  isAcquainted(database, from, to) ||
  (from !== to &&
    !hasBlockBetween(database, from, to) &&
    (hasAskedToJoin(database, from, to) ||
      groupsOf(database, to).some(groupId => isRepFor(database, groupId, from, to))))

/** People who once had a chat find back to it; nobody else is written to out of the blue. */
export const mayWriteTo = (database: Database, from: string, to: string) =>
  canReach(database, from, to) ||
  (!hasBlockBetween(database, from, to) && database.read(`chatLookup/${to}/${from}`) !== null)
