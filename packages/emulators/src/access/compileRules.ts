import type {Database, Path} from '../database/Database.ts'
import type {Query} from '../database/queries.ts'
import {childOf, isBranch} from '../database/values.ts'
import type {Value} from '../database/values.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {World} from '../World.ts'
import type {AccessRule} from './conditions.ts'

/** Returns the ids in a path, or null if the pattern doesn't match. */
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

/** Returns the value after a write to a path inside it. */
function writeInto(current: Value, [key, ...deeper]: Path, newValue: unknown): unknown {
  if (key === undefined) return newValue
  const {[key]: _, ...others} = isBranch(current) ? current : {}
  const child = writeInto(childOf(current, key), deeper, newValue)
  if (child !== null) return {...others, [key]: child}
  return Object.keys(others).length > 0 ? others : null
}

/** Returns the complete value at the rule's path, even if the write only changes a part of it. */
const valueAt = (database: Database, path: Path, depth: number, written: unknown) =>
  writeInto(database.get(path.slice(0, depth)), path.slice(depth), written)

/**
 * Returns a function that checks whether a user may read or write a path. In a pattern, "$user" and
 * other names match an id, "$" matches any key, and "a|b" matches either name. Paths without a rule are
 * closed.
 */
export function compileRules(rules: readonly AccessRule[]) {
  const patterns = rules.map(([path, read, write]) => ({
    read,
    steps: path.split('/').map(step => (step.startsWith('$') ? step : step.split('|'))),
    write,
  }))
  return (
    world: World,
    operation: 'read' | 'write',
    path: Path,
    person: Person | null,
    value?: unknown,
    query: Query = {},
  ) =>
    patterns.some(pattern => {
      const ids = match(pattern.steps, path)
      if (!ids) return false
      const {group = '', user = ''} = ids
      const valueAfterWrite =
        operation === 'write' ? valueAt(world.database, path, pattern.steps.length, value) : null
      return pattern[operation]({group, ids, person, query, user, value: valueAfterWrite, world})
    })
}
