import type {Database} from '../database/Database.ts'

/** Whom a person has blocked stands at `userBlocks/$blocker/$blocked`. */
export const hasBlocked = (database: Database, blockerId: string, blockedId: string) =>
  database.read(`userBlocks/${blockerId}/${blockedId}`) !== null
