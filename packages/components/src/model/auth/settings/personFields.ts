import type {UserSettingsRecord} from './userSettingsRecord'

export type PersonField = {
  holds: 'link' | 'name' | 'record' | 'text'
  /** Nobody stands among the others without it once they have it. */
  isNeeded?: boolean
  /** besides the person: everybody by their profile, or those who lead a group of theirs */
  reader: 'everybody' | 'leaders' | 'nobody'
  /**
   * besides the back end: the person types it, or can only take it away; their phone writes it as a whole,
   * or one mark in it
   */
  writer: 'nobody' | 'person' | 'personRemoves' | 'phone' | 'phoneMarks'
}

/** All that is known of a person in their own record, whoever writes or reads it: both ends go by this. */
export const personFields = {
  avatar: {holds: 'link', reader: 'everybody', writer: 'personRemoves'},
  bio: {holds: 'text', reader: 'everybody', writer: 'person'},
  communities: {holds: 'record', reader: 'nobody', writer: 'nobody'},
  communityLastActivity: {holds: 'record', reader: 'nobody', writer: 'nobody'},
  contactsEnabled: {holds: 'record', reader: 'nobody', writer: 'nobody'},
  creationTimestamp: {holds: 'record', reader: 'nobody', writer: 'phone'},
  email: {holds: 'text', reader: 'leaders', writer: 'person'},
  experiments: {holds: 'record', reader: 'nobody', writer: 'nobody'},
  firstName: {holds: 'name', isNeeded: true, reader: 'everybody', writer: 'person'},
  fullName: {holds: 'name', isNeeded: true, reader: 'everybody', writer: 'person'},
  goals: {holds: 'text', reader: 'everybody', writer: 'person'},
  groupSettings: {holds: 'record', reader: 'nobody', writer: 'nobody'},
  lastName: {holds: 'name', reader: 'everybody', writer: 'person'},
  latestPendingEventTimestamp: {holds: 'record', reader: 'nobody', writer: 'nobody'},
  networks: {holds: 'record', reader: 'nobody', writer: 'nobody'},
  newGroupIds: {holds: 'record', reader: 'nobody', writer: 'personRemoves'},
  notificationSettings: {holds: 'record', reader: 'nobody', writer: 'phone'},
  personalInviteIds: {holds: 'record', reader: 'nobody', writer: 'personRemoves'},
  phoneNumber: {holds: 'text', reader: 'leaders', writer: 'nobody'},
  profileLink: {holds: 'link', reader: 'everybody', writer: 'person'},
  profilePhotos: {holds: 'record', reader: 'everybody', writer: 'nobody'},
  prospectiveCommunities: {holds: 'record', reader: 'nobody', writer: 'phoneMarks'},
} as const satisfies Record<keyof UserSettingsRecord, PersonField>

type FieldName = keyof typeof personFields

/** The names of the fields of which all that is wanted is true. */
export type FieldWith<Wanted extends Partial<PersonField>> = {
  [Name in FieldName]: (typeof personFields)[Name] extends Wanted ? Name : never
}[FieldName]

export const fieldsWith = <const Wanted extends Partial<PersonField>>(wanted: Wanted) =>
  Object.entries<PersonField>(personFields)
    .filter(([, field]) =>
      Object.entries(wanted).every(
        ([column, value]) => field[column as keyof PersonField] === value,
      ),
    )
    .map(([name]) => name as FieldWith<Wanted>)

/** What others read of the person in the person's own words. */
export const shownTexts = fieldsWith({reader: 'everybody', writer: 'person'})
