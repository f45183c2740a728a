import {
  addCallingCode,
  normalizePhoneNumber,
} from '../../../components/src/model/auth/phoneVerification/number/normalizePhoneNumber.ts'
import type {Database} from '../database/Database.ts'
import {hasBlockBetween} from './blocks.ts'
import type {UserSettings} from './people.ts'

/** Phone numbers are shorter. Also limits the length of database keys. */
const maxDigits = 20

/** Phone numbers with the contact's name, for each device of a user. */
type UploadedContacts = Record<string, Record<string, string>>

/** A phone number as a database key: its digits, with a leading plus sign if the country code is known. */
export const contactKey = (phoneNumber: string) =>
  (phoneNumber.trim().startsWith('+') ? '+' : '') +
  phoneNumber.replace(/\D/g, '').slice(0, maxDigits)

export const lastTenDigits = (phoneNumber: string) => phoneNumber.replace(/\D/g, '').slice(-10)

export const readUploadedNumbers = (database: Database, userId: string) =>
  Object.assign(
    {},
    ...Object.values(database.read<UploadedContacts>(`uploadedContacts/${userId}`) ?? {}),
  ) as Record<string, string>

/** The full phone number of an uploaded key. Keys without a country code get that of the uploader. */
export const numberOfKey = (key: string, ownNumber = '') =>
  key.startsWith('+') ? normalizePhoneNumber(key) : addCallingCode(key, ownNumber)

/**
 * Returns the user's contacts who have an account, with their names in the user's address book. Skips
 * contacts if either user has blocked the other. Numbers without a country code also match by their last
 * ten digits. Numbers with one have to match completely, because these digits may be the same in another
 * country.
 */
export function readContactNames(database: Database, userId: string): Map<string, string> {
  const uploaded = Object.entries(readUploadedNumbers(database, userId))
  const people = database.read<Record<string, UserSettings>>('userSettings') ?? {}
  const whole = new Map(
    uploaded.map(([key, name]) => [numberOfKey(key, people[userId]?.phoneNumber), name || key]),
  )
  const local = new Map(
    uploaded
      .filter(([key]) => !key.startsWith('+'))
      .map(([key, name]) => [lastTenDigits(key), name || key]),
  )
  const contacts = Object.entries(people).flatMap(([id, {phoneNumber = ''}]) => {
    if (id === userId || phoneNumber === '') return []
    const name = whole.get(phoneNumber) ?? local.get(lastTenDigits(phoneNumber))
    return name === undefined || hasBlockBetween(database, id, userId) ? [] : [[id, name] as const]
  })
  return new Map(contacts)
}

export const readContactIds = (database: Database, userId: string) =>
  new Set(readContactNames(database, userId).keys())
