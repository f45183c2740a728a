import {accountAccess} from './access/accountAccess.ts'
import {chatAccess} from './access/chatAccess.ts'
import {compileRules} from './access/compileRules.ts'
import {contentAccess} from './access/contentAccess.ts'
import {eventAccess} from './access/eventAccess.ts'
import {groupAccess} from './access/groupAccess.ts'
import {inviteAccess} from './access/inviteAccess.ts'
import {mediaAccess} from './access/mediaAccess.ts'
import {paymentAccess} from './access/paymentAccess.ts'
import type {AccessRule} from './access/conditions.ts'
import {baseValuesPath, isUnchanged} from './threeWayMerge.ts'
import type {Path} from './database/Database.ts'
import {startsWith} from './database/Database.ts'
import type {Query} from './database/queries.ts'
import type {Person} from './signIn/Accounts.ts'
import type {World} from './World.ts'

/**
 * Access rules for the app's direct database reads and writes; each area defines those of its own paths.
 * Callables aren't restricted by them.
 */
export const accessRules: readonly AccessRule[] = [
  ...accountAccess,
  ...chatAccess,
  ...contentAccess,
  ...eventAccess,
  ...groupAccess,
  ...inviteAccess,
  ...mediaAccess,
  ...paymentAccess,
]

const isOpen = compileRules(accessRules)

export const isAllowed = (
  world: World,
  operation: 'read' | 'write',
  path: Path,
  person: Person | null,
  value?: unknown,
  query?: Query,
): boolean => {
  const [area, ...place] = path
  if (area === baseValuesPath && operation === 'write') {
    return isAllowed(world, 'read', place, person) && isUnchanged(value, world.database.get(place))
  }
  return (
    !world.deniedPaths.some(denied => startsWith(path, denied)) &&
    isOpen(world, operation, path, person, value, query)
  )
}
