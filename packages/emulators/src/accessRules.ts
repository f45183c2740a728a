import type {AccessRule} from './access/who.ts'
import {accountAccess} from './access/accountAccess.ts'
import {eventAccess} from './access/eventAccess.ts'
import {groupAccess} from './access/groupAccess.ts'
import {laterAccess} from './access/laterAccess.ts'
import {paymentAccess} from './access/paymentAccess.ts'
import type {Path} from './database/Database.ts'
import {startsWith} from './database/Database.ts'
import type {Person} from './signIn/Accounts.ts'
import type {World} from './World.ts'

/**
 * Who may read and write what, from the app: each area tells it of its own paths. The rest is closed;
 * callables may do everything. "$user", "$group" and other names stand for an id, "$" for any key, and
 * "a|b" for either name.
 */
const rules: readonly AccessRule[] = [
  ...accountAccess,
  ...eventAccess,
  ...groupAccess,
  ...paymentAccess,
  ...laterAccess,
]

const patterns = rules.map(([path, read, write]) => ({
  read,
  steps: path.split('/').map(step => (step.startsWith('$') ? step : step.split('|'))),
  write,
}))

/** The ids in a path, or null when the pattern is about something else. */
function match(steps: readonly (string | string[])[], path: Path) {
  if (steps.length > path.length) return null
  const ids: Record<string, string> = {}
  for (const [index, step] of steps.entries()) {
    const key = path[index] ?? ''
    if (typeof step === 'string') ids[step.slice(1)] = key
    else if (!step.includes(key)) return null
  }
  return ids
}

export function isAllowed(
  world: World,
  operation: 'read' | 'write',
  path: Path,
  person: Person | null,
  value?: unknown,
): boolean {
  if (world.denials.some(denied => startsWith(path, denied))) return false
  return patterns.some(pattern => {
    const ids = match(pattern.steps, path)
    if (!ids) return false
    const {group = '', user = ''} = ids
    return pattern[operation]({group, ids, person, user, value, world})
  })
}
