import {givenAndFamilyName} from '../../../components/src/model/members/givenAndFamilyName.ts'
import type {Database} from '../database/Database.ts'
import {displayName, readSettings} from '../records/people.ts'
import type {UserSettings} from '../records/people.ts'
import type {World} from '../World.ts'

const isMailable = ({email, notificationSettings}: UserSettings) =>
  Boolean(email) && notificationSettings?.emailsAll !== false

/**
 * The users who get a message by e-mail too. Users can enter any address in their settings, so an unconfirmed
 * one gets few mails a day. Urgent mails have a second allowance for when the first is used up.
 * `ignoresSwitch` selects users who get it even if they have turned e-mails off.
 */
export const filterMailRecipients = (
  {accounts, database, rateLimiter: uses}: World,
  userIds: readonly string[],
  {
    ignoresSwitch = () => false,
    isUrgent = () => false,
  }: Partial<Record<'ignoresSwitch' | 'isUrgent', (userId: string) => boolean>> = {},
) =>
  userIds.filter(userId => {
    const {email = '', notificationSettings} = readSettings(database, userId)
    const isOff = notificationSettings?.emailsAll === false && !ignoresSwitch(userId)
    if (!email || isOff) return false
    const address = email.toLowerCase()
    return (
      accounts.hasConfirmed(userId, email) ||
      uses.consume('mailsToUnconfirmedAddress', address) ||
      (isUrgent(userId) && uses.consume('urgentMailsToUnconfirmedAddress', address))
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
