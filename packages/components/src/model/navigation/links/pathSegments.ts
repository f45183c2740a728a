import {databasePath} from '@/model/data/database/databasePath'

export type LinkPath = {
  /** null if the path can't be decoded or contains an invalid id */
  segments: string[] | null
  query: Record<string, string>
}

const isIdName = (name: string) => name.endsWith('Id')

/**
 * Ids from links become parts of database paths, where some characters would change the path, and
 * keys of records, where names such as "constructor" would find a property of Object.prototype.
 */
const isUsableId = (id: string) => {
  if (id in Object.prototype) return false
  try {
    return databasePath`${id}` === id
  } catch {
    return false
  }
}

/** The query parameters that a screen accepts. Each parser returns undefined to reject a value. */
export type LinkQuery<Params = Record<string, unknown>> = {
  readonly [Name in keyof Params]?: (text: string) => Params[Name] | undefined
}

export const linkedId = (text: string) => (isUsableId(text) ? text : undefined)

const readSegment = (text: string) => decodeURIComponent(text).split('#')[0].trim()

/** Parses the path of a link, with or without its leading slash. */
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

/** Reads only the query parameters that the screen accepts. */
export const readQuery = (query: Record<string, string>, allowed: LinkQuery = {}) =>
  Object.fromEntries(
    Object.entries(allowed).flatMap(([name, read]) => {
      const value = Object.hasOwn(query, name) ? read?.(query[name]) : undefined
      return value === undefined ? [] : [[name, value]]
    }),
  )

/** The ids in a path, or undefined if the path doesn't match the pattern. */
export const matchPattern = (pattern: string, segments: string[]) => {
  const words = pattern.split('/').filter(Boolean)
  if (words.length !== segments.length) return undefined
  const ids: Record<string, string> = {}
  for (const [index, word] of words.entries()) {
    const segment = segments[index]
    if (!word.startsWith(':')) {
      if (word !== segment) return undefined
    } else if (isUsableId(segment)) ids[word.slice(1)] = segment
    else return undefined
  }
  return ids
}
