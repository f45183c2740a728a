import {databasePath} from '@/model/data/database/databasePath'

export type LinkPath = {
  /** null when a part of the path can't be read */
  segments: string[] | null
  query: Record<string, string>
}

const isIdName = (name: string) => name.endsWith('Id')

/** Ids from links go into database paths, where some characters would lead to another place. */
const isUsableId = (id: string) => {
  try {
    return databasePath`${id}` === id
  } catch {
    return false
  }
}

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
