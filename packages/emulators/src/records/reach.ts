import type {Database} from '../database/Database.ts'
import {areCutOff} from './blocks.ts'
import {readGroup} from './groups.ts'
import {readSettings} from './people.ts'

/** People who once had a chat find back to it; nobody else is written to out of the blue. */
export const mayWriteTo = (database: Database, from: string, to: string) =>
  canReach(database, from, to) ||
  (!areCutOff(database, from, to) && database.read(`chatLookup/${to}/${from}`) !== null)

/** Members of one group reach each other, and anybody reaches those who represent a group. */
export function canReach(database: Database, from: string, to: string) {
  if (from === to || areCutOff(database, from, to)) return false
  const ownGroups = readSettings(database, from).communities ?? {}
  return Object.keys(readSettings(database, to).communities ?? {}).some(
    groupId => ownGroups[groupId] || readGroup(database, groupId)?.ambassadorUserIds?.[to],
  )
}
