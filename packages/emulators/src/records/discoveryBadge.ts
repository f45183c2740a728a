import type {Changes, Database} from '../database/Database.ts'
import type {DatabaseTrigger} from '../World.ts'
import {listUploaders, readPhoneBook, toPhoneBook} from './contacts.ts'
import type {PhoneBook} from './contacts.ts'
import {readDiscoveryFeed} from './discovery.ts'
import type {FeedGroup} from './discovery.ts'
import {readSettings} from './people.ts'

const badgePath = (userId: string) => `inAppBadges/${userId}/newDiscoveryGroups`

/** The groups that the user saw at their last visit to "Discover groups". */
const lastVisitPath = (userId: string) => `discoveryVisits/${userId}`

const storeVisit = (database: Database, userId: string, phoneBook: PhoneBook) =>
  database.write({
    [lastVisitPath(userId)]: {
      groups: Object.fromEntries(
        readDiscoveryFeed(database, userId, phoneBook).map(({communityId}) => [communityId, true]),
      ),
      // Without it, visits to an empty feed would not be stored.
      timestamp: Date.now(),
    },
  })

/** Updates the badge beside "Discover groups": groups added to the feed since the last visit. */
function countNewGroups(database: Database, userId: string, phoneBook: PhoneBook) {
  const visit = database.read<{groups?: Record<string, true>}>(lastVisitPath(userId))
  // Earlier versions only stored the time of a visit.
  const visitedAt = database.readNumber(
    `userImpressions/${userId}/GroupDiscoveryScreen/lastTimestamp`,
  )
  const hasLeft = (groupId: string) =>
    database.read(`communityAlumni/${groupId}/${userId}`) !== null
  const isNew = ({communityId, firstContactJoinedAt}: FeedGroup) =>
    !hasLeft(communityId) &&
    (visit ? !visit.groups?.[communityId] : firstContactJoinedAt > visitedAt)
  const count = readDiscoveryFeed(database, userId, phoneBook).filter(isNew).length || null
  const path = badgePath(userId)
  if (database.read(path) !== count) database.write({[path]: count})
}

const outdatedBadges = 'outdatedDiscoveryBadges'

/**
 * Before-write hook: records who has a user's former or new phone number in their contacts, since the trigger
 * can't read the former number any more.
 */
export function storeOutdatedBadges(database: Database, changes: Changes): Record<string, true> {
  const numbers = changes.flatMap(([[area, userId = '', field], value]) => {
    if (area !== 'userSettings' || field !== 'phoneNumber') return []
    const {phoneNumber: former} = readSettings(database, userId)
    const current = typeof value === 'string' ? value : undefined
    return current === former ? [] : [[userId, former] as const, [userId, current] as const]
  })
  if (numbers.length === 0) return {}
  const readers = [
    ...numbers.map(([userId]) => userId),
    ...listUploaders(database, toPhoneBook(numbers)),
  ]
  return Object.fromEntries(readers.map(id => [`${outdatedBadges}/${id}`, true]))
}

export const onDiscoveryFeedChanged: DatabaseTrigger = ({database}, paths) => {
  const readers = new Set<string>()
  const visitors = new Set<string>()
  const members = new Set<string>()
  for (const path of paths) {
    const [area, id, key, leaderId] = path
    if (!id) continue
    if (area === 'uploadedContacts') readers.add(id)
    if (area === 'userImpressions' && key === 'GroupDiscoveryScreen') visitors.add(id)
    if (area === 'communityBans' && key) readers.add(key)
    if (area === 'userBlocks' && key) readers.add(id).add(key)
    if (area === outdatedBadges && database.get(path)) {
      database.write({[`${area}/${id}`]: null})
      readers.add(id)
    }
    // A member joined, left or changed their visibility. Member records also change with each visit, which
    // doesn't matter here.
    if (area === 'communityActiveMembers' && key && path.length === 3) members.add(key)
    if (area === 'userProfiles' && key === 'groups') members.add(id)
    // Groups without a leader aren't listed. A leader is set after they have joined.
    if (area === 'communityProfiles' && key === 'leadUserIds' && leaderId) members.add(leaderId)
  }
  if (members.size > 0) {
    const phoneBook = toPhoneBook(
      Array.from(members, id => [id, readSettings(database, id).phoneNumber]),
    )
    for (const id of listUploaders(database, phoneBook)) readers.add(id)
    // The feed leaves out the user's own groups.
    for (const id of members) readers.add(id)
  }
  // Most users have neither contacts nor a badge.
  const hasFeed = (id: string) =>
    database.read(`uploadedContacts/${id}`) !== null || database.read(badgePath(id)) !== null
  const affected = new Set([...visitors, ...[...readers].filter(hasFeed)])
  if (affected.size === 0) return
  const phoneBook = readPhoneBook(database)
  for (const id of affected) {
    if (visitors.has(id)) storeVisit(database, id, phoneBook)
    countNewGroups(database, id, phoneBook)
  }
}
