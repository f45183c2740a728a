import {
  fromSameCountry,
  onePhoneNumber,
} from '../../../components/src/model/auth/phoneVerification/number/onePhoneNumber.ts'
import type {Database} from '../database/Database.ts'
import {areCutOff} from './blocks.ts'
import type {UserSettings} from './people.ts'

/** No number has more digits, and no field of a phone's address book is a key of its own length. */
const longestNumber = 20

/** What each phone of a person has uploaded: numbers, with the names they have there. */
type UploadedContacts = Record<string, Record<string, string>>

/** As a key of the database: digits as they were written, behind a plus sign where the country is known. */
export const contactKey = (phoneNumber: string) =>
  (phoneNumber.trim().startsWith('+') ? '+' : '') +
  phoneNumber.replace(/\D/g, '').slice(0, longestNumber)

export const lastTenDigits = (phoneNumber: string) => phoneNumber.replace(/\D/g, '').slice(-10)

export const readUploadedNumbers = (database: Database, userId: string) =>
  Object.assign(
    {},
    ...Object.values(database.read<UploadedContacts>(`uploadedContacts/${userId}`) ?? {}),
  ) as Record<string, string>

/** The number that an uploaded key stands for: without a country it belongs to the uploader's own. */
export const numberOfKey = (key: string, ownNumber = '') =>
  key.startsWith('+') ? onePhoneNumber(key) : fromSameCountry(key, ownNumber)

/**
 * Those of a person's uploaded contacts who have an account with that number, where neither has blocked
 * the other. Numbers without a country also match by their last ten digits, which people write down the same
 * way in most; with a country they match whole alone, as two countries may share those digits.
 */
export function readContactIds(database: Database, userId: string): Set<string> {
  const numbers = Object.keys(readUploadedNumbers(database, userId))
  const people = database.read<Record<string, UserSettings>>('userSettings') ?? {}
  const whole = new Set(numbers.map(key => numberOfKey(key, people[userId]?.phoneNumber)))
  const local = new Set(numbers.filter(key => !key.startsWith('+')).map(lastTenDigits))
  const known = Object.entries(people).filter(
    ([id, {phoneNumber = ''}]) =>
      id !== userId &&
      phoneNumber !== '' &&
      (whole.has(phoneNumber) || local.has(lastTenDigits(phoneNumber))) &&
      !areCutOff(database, id, userId),
  )
  return new Set(known.map(([id]) => id))
}
