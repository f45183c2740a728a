import type {Database} from '../database/Database.ts'
import type {DatabaseTrigger} from '../World.ts'
import {listPhoneNumbers, listPossibleUploaders, readContactNames} from './contacts.ts'
import {type GroupProfile, readGroup} from './groups.ts'
import {isBanned} from './membership.ts'
import type {MemberRecord} from './membership.ts'

type FeedGroup = {
  communityId: string
  communityName: string
  contactsInGroup: {fullName: string; profilePhotoUri: string; userId: string}[]
  description: string
  heroImageUrl: string
  /** when the first contact joined the group */
  firstContactJoinedAt: number
}

const readPublicGroups = (database: Database) =>
  Object.keys(database.read<Record<string, unknown>>('communitySearchIndex') ?? {}).flatMap(
    groupId => {
      const profile = readGroup(database, groupId)
      return profile ? [{groupId, profile}] : []
    },
  )

/** Contacts who are visible members and show the group on their profile. */
const findVisibleContacts = (
  database: Database,
  groupId: string,
  names: ReadonlyMap<string, string>,
) =>
  Object.entries(
    database.read<Record<string, MemberRecord>>(`communityActiveMembers/${groupId}`) ?? {},
  ).filter(
    ([userId]) =>
      names.has(userId) && database.read(`userProfiles/${userId}/groups/${groupId}`) === true,
  )

const describe = (
  database: Database,
  {groupId, profile}: {groupId: string; profile: GroupProfile},
  names: ReadonlyMap<string, string>,
): FeedGroup => {
  const contacts = findVisibleContacts(database, groupId, names)
  return {
    communityId: groupId,
    communityName: profile.communityName ?? '',
    // Uses the names in the user's address book: otherwise, uploading random numbers would reveal names.
    contactsInGroup: contacts.map(([userId, {profilePhotoUrl = ''}]) => ({
      fullName: names.get(userId) ?? '',
      profilePhotoUri: profilePhotoUrl,
      userId,
    })),
    description: profile.description ?? '',
    heroImageUrl: profile.heroImageUrl ?? '',
    firstContactJoinedAt: Math.min(...contacts.map(([, {joinTimestamp = 0}]) => joinTimestamp)),
  }
}

/** Public groups that contacts of the user are members of, sorted by the number of contacts. */
export function readDiscoveryFeed(
  database: Database,
  userId: string,
  accounts = listPhoneNumbers(database),
): FeedGroup[] {
  const names = readContactNames(database, userId, accounts)
  if (names.size === 0) return []
  const ownGroups = database.read<Record<string, true>>(`userSettings/${userId}/communities`) ?? {}
  return readPublicGroups(database)
    .filter(({groupId}) => !ownGroups[groupId] && !isBanned(database, groupId, userId))
    .map(group => describe(database, group, names))
    .filter(({contactsInGroup}) => contactsInGroup.length > 0)
    .toSorted((left, right) => right.contactsInGroup.length - left.contactsInGroup.length)
}

/** Updates the badge beside "Discover groups": groups added to the feed since the last visit. */
function countNewGroups(
  database: Database,
  userId: string,
  accounts: ReturnType<typeof listPhoneNumbers>,
) {
  const lastVisit = database.readNumber(
    `userImpressions/${userId}/GroupDiscoveryScreen/lastTimestamp`,
  )
  const isNew = ({firstContactJoinedAt}: FeedGroup) => firstContactJoinedAt > lastVisit
  const count = readDiscoveryFeed(database, userId, accounts).filter(isNew).length
  database.write({[`inAppBadges/${userId}/newDiscoveryGroups`]: count || null})
}

export const onDiscoveryFeedChanged: DatabaseTrigger = ({database}, paths) => {
  const people = new Set<string>()
  const members = new Set<string>()
  for (const path of paths) {
    const [area, userId, screen] = path
    if (!userId) continue
    if (area === 'uploadedContacts') people.add(userId)
    if (area === 'userImpressions' && screen === 'GroupDiscoveryScreen') people.add(userId)
    // A member joined, left or changed their visibility. Member records also change with each visit, which
    // doesn't matter here.
    if (area === 'communityActiveMembers' && screen && path.length === 3) members.add(screen)
    if (area === 'userProfiles' && screen === 'groups') members.add(userId)
  }
  if (members.size > 0) {
    for (const userId of listPossibleUploaders(database, members)) people.add(userId)
    // The feed leaves out the user's own groups.
    for (const userId of members) {
      if (database.read(`uploadedContacts/${userId}`)) people.add(userId)
    }
  }
  if (people.size === 0) return
  const accounts = listPhoneNumbers(database)
  for (const userId of people) countNewGroups(database, userId, accounts)
}
