import {givenAndFamilyName} from '../../../components/src/model/members/familyName.ts'
import type {Database} from '../database/Database.ts'
import {displayName, readSettings} from '../records/people.ts'
import type {UserSettings} from '../records/people.ts'
import type {World} from '../World.ts'

const isMailable = ({email, notificationSettings}: UserSettings) =>
  Boolean(email) && notificationSettings?.emailsAll !== false

const wantsMail = (database: Database, userId: string) => isMailable(readSettings(database, userId))

/**
 * Whoever gets a message by mail as well. Anybody can write anybody's address into their settings: until it
 * is confirmed, few mails a day go there.
 */
export const listReadersOfMail = ({accounts, database, uses}: World, userIds: readonly string[]) =>
  userIds.filter(userId => {
    const {email = ''} = readSettings(database, userId)
    return (
      wantsMail(database, userId) &&
      (accounts.hasConfirmed(userId, email) ||
        uses.take('mailsToUnconfirmedAddress', email.toLowerCase()))
    )
  })

/** Members with an address who have not turned e-mails off. */
export const listMailable = (database: Database, groupId: string) =>
  Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {}).flatMap(userId => {
    const settings = readSettings(database, userId)
    const {email} = settings
    if (!email || !isMailable(settings)) return []
    const [firstName, lastName] = givenAndFamilyName(settings)
    return [{email, firstName: firstName || displayName(settings), lastName, userId}]
  })
