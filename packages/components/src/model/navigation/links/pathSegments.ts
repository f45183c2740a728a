import {databasePath} from '@/model/data/database/databasePath'

export type LinkPath = {
  /** null when a part of the path can't be read */
  segments: string[] | null
  query: Record<string, string>
}

const isIdName = (name: string) => name.endsWith('Id')

/**
 * Ids from links go into database paths, where some characters would lead to another place, and name
 * fields of records: what every object has would pass for a record that is there.
 */
const isUsableId = (id: string) => {
  if (id in Object.prototype) return false
  try {
    return databasePath`${id}` === id
  } catch {
    return false
  }
}

/** What a screen takes from a link beside its path: each value is read, or dropped as undefined. */
export type LinkQuery<Params = Record<string, unknown>> = {
  readonly [Name in keyof Params]?: (text: string) => Params[Name] | undefined
}

export const linkedId = (text: string) => (isUsableId(text) ? text : undefined)

const readSegment = (text: string) => decodeURIComponent(text).split('#')[0].trim()

/** Reads the path of a link, with or without its leading slash. */
export const readPath = (path: string): LinkPath => {
  const [beforeQuery, queryText = ''] = path.split('#')[0].split(/\?(.*)/s)
  const query = Object.fromEntries(new URLSearchParams(queryText))
  if (
    Object.entries(query).some(([name, value]) => value && isIdName(name) && !isUsableId(value))
  ) {
    return {query: {}, segments: null}
  }
  try {
    return {query, segments: beforeQuery.split('/').filter(Boolean).map(readSegment)}
  } catch {
    return {query, segments: null}
  }
}

/** Of what a link brings, only what the screen has named. */
export const readQuery = (query: Record<string, string>, allowed: LinkQuery = {}) =>
  Object.fromEntries(
    Object.entries(allowed).flatMap(([name, read]) => {
      const value = Object.hasOwn(query, name) ? read?.(query[name]) : undefined
      return value === undefined ? [] : [[name, value]]
    }),
  )

/** The ids that a pattern names in the path, or nothing when the path is another one. */
export const matchPattern = (pattern: string, segments: string[]) => {
  const words = pattern.split('/').filter(Boolean)
  if (words.length !== segments.length) return undefined
  const ids: Record<string, string> = {}
  for (const [place, word] of words.entries()) {
    const segment = segments[place]
    if (!word.startsWith(':')) {
      if (word !== segment) return undefined
    } else if (isUsableId(segment)) ids[word.slice(1)] = segment
    else return undefined
  }
  return ids
}
