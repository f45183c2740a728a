import type {Database} from '../database/Database.ts'

/** Whom a person has blocked stands at `userBlocks/$blocker/$blocked`. */
export const hasBlocked = (database: Database, blockerId: string, blockedId: string) =>
  database.read(`userBlocks/${blockerId}/${blockedId}`) !== null

/** Whoever of the two has blocked the other: neither brings the other anywhere, nor writes to them. */
export const hasBlockBetween = (database: Database, oneId: string, otherId: string) =>
  hasBlocked(database, oneId, otherId) || hasBlocked(database, otherId, oneId)
