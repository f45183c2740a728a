import type {Database} from '../database/Database.ts'

export const hasBlocked = (database: Database, blockerId: string, blockedId: string) =>
  database.read(`userBlocks/${blockerId}/${blockedId}`) !== null

/** If either user has blocked the other, they can't message, invite or add each other. */
export const hasBlockBetween = (database: Database, oneId: string, otherId: string) =>
  hasBlocked(database, oneId, otherId) || hasBlocked(database, otherId, oneId)
