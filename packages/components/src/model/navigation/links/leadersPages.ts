import {matchPattern, readPath} from './pathSegments'
import {ZorviRoutes} from './ZorviRoutes'

const patterns = Object.entries(ZorviRoutes).flatMap(([name, pattern]) =>
  name.startsWith('GroupAdmin') ? [pattern] : [],
)

/** The group of a page that only its leaders can open; '' for all other pages. */
export const groupOfLeadersPage = (path: string) => {
  const segments = readPath(path).segments ?? []
  const ids = patterns.map(pattern => matchPattern(pattern, segments)).find(Boolean)
  return ids?.communityId ?? ''
}
