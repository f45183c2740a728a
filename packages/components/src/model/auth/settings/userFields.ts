import type {UserSettingsRecord} from './userSettingsRecord'

export type UserField = {
  type: 'link' | 'name' | 'record' | 'text'
  /** Can be changed, but not cleared. */
  isRequired?: boolean
  /**
   * Who can read the field besides the user: everyone (in the public profile), or leaders of the
   * user's groups.
   */
  reader: 'everyone' | 'leaders' | 'user'
  /**
   * Who can write the field besides the back end. "user": the user edits it. "userClears": the user
   * can only clear it. "device": the app writes it as a whole. "deviceEntries": the app writes
   * single entries of it.
   */
  writer: 'backEnd' | 'device' | 'deviceEntries' | 'user' | 'userClears'
}

/**
 * The type and access rules of all fields in a user's settings record. Used by the app and the back
 * end.
 */
export const userFields = {
  avatar: {type: 'link', reader: 'everyone', writer: 'userClears'},
  bio: {type: 'text', reader: 'everyone', writer: 'user'},
  communities: {type: 'record', reader: 'user', writer: 'backEnd'},
  communityLastActivity: {type: 'record', reader: 'user', writer: 'backEnd'},
  contactsEnabled: {type: 'record', reader: 'user', writer: 'backEnd'},
  creationTimestamp: {type: 'record', reader: 'user', writer: 'device'},
  email: {type: 'text', reader: 'leaders', writer: 'user'},
  experiments: {type: 'record', reader: 'user', writer: 'backEnd'},
  firstName: {type: 'name', isRequired: true, reader: 'everyone', writer: 'user'},
  fullName: {type: 'name', isRequired: true, reader: 'everyone', writer: 'user'},
  goals: {type: 'text', reader: 'everyone', writer: 'user'},
  groupSettings: {type: 'record', reader: 'user', writer: 'backEnd'},
  lastName: {type: 'name', reader: 'everyone', writer: 'user'},
  latestPendingEventTimestamp: {type: 'record', reader: 'user', writer: 'backEnd'},
  networks: {type: 'record', reader: 'user', writer: 'backEnd'},
  newGroupIds: {type: 'record', reader: 'user', writer: 'userClears'},
  notificationSettings: {type: 'record', reader: 'user', writer: 'device'},
  personalInviteIds: {type: 'record', reader: 'user', writer: 'userClears'},
  phoneNumber: {type: 'text', reader: 'leaders', writer: 'backEnd'},
  profileLink: {type: 'link', reader: 'everyone', writer: 'user'},
  profilePhotos: {type: 'record', reader: 'everyone', writer: 'backEnd'},
  prospectiveCommunities: {type: 'record', reader: 'user', writer: 'deviceEntries'},
  rolesChangedAt: {type: 'record', reader: 'user', writer: 'backEnd'},
} as const satisfies Record<keyof UserSettingsRecord, UserField>

type FieldName = keyof typeof userFields

/** Names of the fields whose properties match `Wanted`. */
export type FieldWith<Wanted extends Partial<UserField>> = {
  [Name in FieldName]: (typeof userFields)[Name] extends Wanted ? Name : never
}[FieldName]

export const fieldsWith = <const Wanted extends Partial<UserField>>(wanted: Wanted) =>
  Object.entries<UserField>(userFields)
    .filter(([, field]) =>
      Object.entries(wanted).every(([column, value]) => field[column as keyof UserField] === value),
    )
    .map(([name]) => name as FieldWith<Wanted>)

/** Text fields of the public profile that the user writes. */
export const publicTextFields = fieldsWith({reader: 'everyone', writer: 'user'})
