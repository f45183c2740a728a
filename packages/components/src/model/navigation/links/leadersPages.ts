import {matchPattern, readPath} from './pathSegments'
import {ZorviRoutes} from './ZorviRoutes'

const patterns = Object.entries(ZorviRoutes).flatMap(([name, pattern]) =>
  name.startsWith('GroupAdmin') ? [pattern] : [],
)

/** The group whose leaders alone have the page; '' where others have it, too. */
export const groupOfLeadersPage = (path: string) => {
  const segments = readPath(path).segments ?? []
  const ids = patterns.map(pattern => matchPattern(pattern, segments)).find(Boolean)
  return ids?.communityId ?? ''
}
