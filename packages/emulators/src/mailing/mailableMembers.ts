import {givenAndFamilyName} from '../../../components/src/model/members/familyName.ts'
import type {Database} from '../database/Database.ts'
import {displayName, readSettings} from '../records/people.ts'
import type {UserSettings} from '../records/people.ts'

const isMailable = ({email, notificationSettings}: UserSettings) =>
  Boolean(email) && notificationSettings?.emailsAll !== false

export const wantsMail = (database: Database, userId: string) =>
  isMailable(readSettings(database, userId))

/** Members with an address who have not turned e-mails off. */
export const listMailable = (database: Database, groupId: string) =>
  Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {}).flatMap(userId => {
    const settings = readSettings(database, userId)
    const {email} = settings
    if (!email || !isMailable(settings)) return []
    const [firstName, lastName] = givenAndFamilyName(settings)
    return [{email, firstName: firstName || displayName(settings), lastName, userId}]
  })
