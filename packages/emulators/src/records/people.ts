import type {UserProfileRecord} from '../../../components/src/model/auth/profiles/userProfileRecord.ts'
import type {UserSettingsRecord} from '../../../components/src/model/auth/settings/userSettingsRecord.ts'
import {
  fieldsWith,
  userFields,
  publicTextFields,
  type UserField,
} from '../../../components/src/model/auth/settings/userFields.ts'
import {IsValidName} from '../../../components/src/model/members/personName.ts'
import type {Database, Stored} from '../database/Database.ts'
import type {DatabaseTrigger} from '../World.ts'
import {findMemberPaths} from './membership.ts'
import type {BilingualText} from './readerLanguage.ts'

/** Limits answers to a size that other users can load quickly. */
export const isWithinSizeLimit = (answers: object) => JSON.stringify(answers).length <= 200_000

export type UserSettings = Stored<UserSettingsRecord>

const isUserField = (name: string): name is keyof UserSettingsRecord => name in userFields

/** Whether a user can write this value, directly or by a callable. `current` is the stored value. */
export function isValidSettingChange(name: string, value: unknown, current: unknown) {
  if (!isUserField(name)) return false
  const {isRequired, type, writer}: UserField = userFields[name]
  if (writer === 'userClears') return value === null
  if (writer !== 'user') return false
  if (value === null || value === '') return !current || !isRequired
  if (typeof value !== 'string') return false
  if (type === 'link') return /^https?:\/\//.test(value)
  return type !== 'name' || IsValidName(value)
}

export const readSettings = (database: Database, userId: string) =>
  database.read<UserSettings>(`userSettings/${userId}`) ?? {}

/** False after the account is deleted. */
export const hasSettings = (database: Database, userId: string) =>
  database.read(`userSettings/${userId}`) !== null

/** Uses the full name as entered, because the order of names depends on the language. */
export const displayName = ({firstName, fullName, lastName}: UserSettings) =>
  fullName || [firstName, lastName].filter(Boolean).join(' ')

/** Shown in lists that still contain deleted accounts, such as attendees and payers. */
export const deletedAccountName: BilingualText = ['Deleted account', '削除されたアカウント']

export const nameOf = (database: Database, userId: string) =>
  displayName(readSettings(database, userId))

const mainPhotoUrl = ({avatar, profilePhotos}: UserSettings) =>
  Object.values(profilePhotos ?? {}).find(({order}) => order === 1)?.url ?? avatar ?? ''

/** Fields of a person that are copied into their member records. */
export const memberFields = (settings: UserSettings) => ({
  aboutMe: settings.bio,
  fullName: displayName(settings),
  hasProfilePhoto: mainPhotoUrl(settings) !== '',
  interests: settings.goals,
  profilePhotoUrl: mainPhotoUrl(settings),
})

const rendition = (url: string) => ({
  profilePictureHighRes: {url},
  profilePictureLowRes: {url},
  profilePictureMediumRes: {url},
})

/** Returns the changes that copy a user's settings to their public profile and member records. */
function buildProfileChanges(database: Database, userId: string): Record<string, unknown> {
  const settings = readSettings(database, userId)
  const photos = Object.entries(settings.profilePhotos ?? {})
  const profile = {
    ...Object.fromEntries(publicTextFields.map(field => [field, settings[field]])),
    fullName: displayName(settings),
    profilePhotos: Object.fromEntries(
      photos.map(([id, {order, url = ''}]) => [id, {order, ...rendition(url)}]),
    ),
    profilePictureUrl: mainPhotoUrl(settings),
  } satisfies UserProfileRecord
  const changes: Record<string, unknown> = {}
  for (const [field, value] of Object.entries(profile)) {
    changes[`userProfiles/${userId}/${field}`] = value
  }
  const now = Date.now()
  for (const groupId of Object.keys(settings.communities ?? {})) {
    for (const path of findMemberPaths(database, groupId, userId)) {
      for (const [field, value] of Object.entries(memberFields(settings))) {
        changes[`${path}/${field}`] = value
      }
      changes[`${path}/profileUpdatedTimestamp`] = now
      changes[`${path}/updatedAt`] = now
    }
  }
  return changes
}

/** Settings that are copied to the user's profile and member records. */
export const publicSettingFields: ReadonlySet<string> = new Set(fieldsWith({reader: 'everyone'}))

/** Settings that leaders of the user's groups can see. */
const contactFields = fieldsWith({reader: 'leaders'})

/** Copies a changed e-mail address or phone number to the groups that the user has given one. */
function updateContactForLeaders(
  database: Database,
  userId: string,
  field: (typeof contactFields)[number],
) {
  const {communities, [field]: current, prospectiveCommunities} = readSettings(database, userId)
  if (!current) return
  const answerPaths = Object.keys({...communities, ...prospectiveCommunities}).flatMap(groupId => {
    const answers = `communityMemberPrivateInfo/${groupId}/${userId}`
    if (field === 'email') return database.read(answers) === null ? [] : answers
    // If the group no longer asks for phone numbers, they are stored separately.
    return [answers, `communityMemberHiddenInfo/${groupId}/${userId}`].filter(
      path => database.read(`${path}/phoneNumber`) !== null,
    )
  })
  database.write(Object.fromEntries(answerPaths.map(path => [`${path}/${field}`, current])))
}

export const onProfilesChanged: DatabaseTrigger = ({database}, paths) => {
  const people = new Set<string>()
  for (const [area, id, field] of paths) {
    // A deleted account has no profile to update.
    if (area !== 'userSettings' || !id || !database.read(`userSettings/${id}`)) continue
    if (!field || publicSettingFields.has(field)) people.add(id)
    const contact = contactFields.find(name => name === field)
    if (contact) updateContactForLeaders(database, id, contact)
  }
  if (people.size > 0) {
    database.write(Object.assign({}, ...[...people].map(id => buildProfileChanges(database, id))))
  }
}
