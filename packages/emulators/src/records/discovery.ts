import type {Database} from '../database/Database.ts'
import {readContactNames, readPhoneBook} from './contacts.ts'
import {type GroupProfile, readGroup} from './groups.ts'
import {isBanned} from './membership.ts'
import type {MemberRecord} from './membership.ts'

export type FeedGroup = {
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
  phoneBook = readPhoneBook(database),
): FeedGroup[] {
  const names = readContactNames(database, userId, phoneBook)
  if (names.size === 0) return []
  const ownGroups = database.read<Record<string, true>>(`userSettings/${userId}/communities`) ?? {}
  return readPublicGroups(database)
    .filter(({groupId}) => !ownGroups[groupId] && !isBanned(database, groupId, userId))
    .map(group => describe(database, group, names))
    .filter(({contactsInGroup}) => contactsInGroup.length > 0)
    .toSorted((left, right) => right.contactsInGroup.length - left.contactsInGroup.length)
}
