import {
  addCallingCode,
  normalizePhoneNumber,
} from '../../../components/src/model/auth/phoneVerification/number/normalizePhoneNumber.ts'
import type {Database} from '../database/Database.ts'
import {hasBlockBetween} from './blocks.ts'
import type {UserSettings} from './people.ts'

/** No number has more digits, and no field of a phone's address book is a key of its own length. */
const maxDigits = 20

/** What each phone of a person has uploaded: numbers, with the names they have there. */
type UploadedContacts = Record<string, Record<string, string>>

/** As a key of the database: digits as they were written, behind a plus sign where the country is known. */
export const contactKey = (phoneNumber: string) =>
  (phoneNumber.trim().startsWith('+') ? '+' : '') +
  phoneNumber.replace(/\D/g, '').slice(0, maxDigits)

export const lastTenDigits = (phoneNumber: string) => phoneNumber.replace(/\D/g, '').slice(-10)

export const readUploadedNumbers = (database: Database, userId: string) =>
  Object.assign(
    {},
    ...Object.values(database.read<UploadedContacts>(`uploadedContacts/${userId}`) ?? {}),
  ) as Record<string, string>

/** The number that an uploaded key stands for: without a country it belongs to the uploader's own. */
export const numberOfKey = (key: string, ownNumber = '') =>
  key.startsWith('+') ? normalizePhoneNumber(key) : addCallingCode(key, ownNumber)

/**
 * The names that a person's phones have for those of their contacts who have an account with that number, where neither has blocked
 * the other. Numbers without a country also match by their last ten digits, which people write down the same
 * way in most; with a country they match whole alone, as two countries may share those digits.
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
  const known = Object.entries(people).flatMap(([id, {phoneNumber = ''}]) => {
    if (id === userId || phoneNumber === '') return []
    const name = whole.get(phoneNumber) ?? local.get(lastTenDigits(phoneNumber))
    return name === undefined || hasBlockBetween(database, id, userId) ? [] : [[id, name] as const]
  })
  return new Map(known)
}

export const readContactIds = (database: Database, userId: string) =>
  new Set(readContactNames(database, userId).keys())
