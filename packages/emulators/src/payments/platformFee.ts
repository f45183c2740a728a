import type {Database} from '../database/Database.ts'
import {readGroup} from '../records/groups.ts'

/** In the smallest unit of each currency. */
const fixedFees: Readonly<Record<string, number>> = {
  aud: 89,
  cad: 79,
  chf: 49,
  cop: 200000,
  eur: 59,
  gbp: 49,
  hkd: 460,
  jpy: 89,
  mxn: 1000,
  usd: 59,
}

/** What the platform takes of each payment that a group receives. */
export function readPlatformFee(database: Database, groupId: string) {
  const presentmentCurrency = readGroup(database, groupId)?.presentmentCurrency ?? ''
  return {
    platformFeeFixed: fixedFees[presentmentCurrency] ?? 0,
    platformFeeVariable: 0.03,
    presentmentCurrency,
  }
}
