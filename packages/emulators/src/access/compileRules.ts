import type {Database, Path} from '../database/Database.ts'
import type {Query} from '../database/queries.ts'
import {childOf, isBranch} from '../database/values.ts'
import type {Value} from '../database/values.ts'
import type {Person} from '../signIn/Accounts.ts'
import type {World} from '../World.ts'
import type {AccessRule} from './conditions.ts'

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

/** What a value becomes when something below it is written. */
function changeBelow(current: Value, [key, ...deeper]: Path, written: unknown): unknown {
  if (key === undefined) return written
  const {[key]: _, ...others} = isBranch(current) ? current : {}
  const child = changeBelow(childOf(current, key), deeper, written)
  if (child !== null) return {...others, [key]: child}
  return Object.keys(others).length > 0 ? others : null
}

/** A rule judges all that would stand at its own place, also when only a part of it is written. */
const valueAt = (database: Database, path: Path, depth: number, written: unknown) =>
  changeBelow(database.get(path.slice(0, depth)), path.slice(depth), written)

/**
 * Tells who may read and write a path. In a rule's pattern "$user", "$group" and other names stand for
 * an id, "$" for any key, and "a|b" for either name; what no rule names is closed.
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
      const stands =
        operation === 'write' ? valueAt(world.database, path, pattern.steps.length, value) : null
      return pattern[operation]({group, ids, person, query, user, value: stands, world})
    })
}
