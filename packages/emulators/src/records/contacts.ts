import {
  addCallingCode,
  normalizePhoneNumber,
  toDialledNumber,
} from '../../../components/src/model/auth/phoneVerification/number/normalizePhoneNumber.ts'
import type {Database} from '../database/Database.ts'
import {hasBlockBetween} from './blocks.ts'
import {readSettings} from './people.ts'
import type {UserSettings} from './people.ts'

/** Phone numbers are shorter. */
const maxKeyLength = 20

/** Phone numbers with the contact's name, for each device of a user. */
type UploadedContacts = Record<string, Record<string, string>>

/** A phone number as a database key: its digits, with a leading plus sign if the country code is known. */
export const contactKey = (phoneNumber: string) =>
  toDialledNumber(phoneNumber).slice(0, maxKeyLength)

export const lastTenDigits = (phoneNumber: string) => phoneNumber.replace(/\D/g, '').slice(-10)

const mergeDevices = (contacts: UploadedContacts | null): Record<string, string> =>
  Object.assign({}, ...Object.values(contacts ?? {}))

export const readUploadedNumbers = (database: Database, userId: string) =>
  mergeDevices(database.read(`uploadedContacts/${userId}`))

/** For contacts with several numbers: the first one, by each of the others. */
export const readFirstNumbers = (database: Database, userId: string) =>
  mergeDevices(database.read(`firstContactNumbers/${userId}`))

/** The full phone number of an uploaded key. Keys without a country code get that of the uploader. */
export const numberOfKey = (key: string, ownNumber = '') =>
  key.startsWith('+') ? normalizePhoneNumber(key) : addCallingCode(key, ownNumber)

type PhoneOwner = {
  id: string
  /** Contacts are listed in the order of their accounts. */
  order: number
  phoneNumber: string
}

/** Users by the last ten digits of their phone number. */
export type PhoneBook = ReadonlyMap<string, readonly PhoneOwner[]>

export const toPhoneBook = (
  numbers: readonly (readonly [userId: string, phoneNumber?: string])[],
) =>
  Map.groupBy(
    numbers.flatMap(([id, phoneNumber], order) => (phoneNumber ? {id, order, phoneNumber} : [])),
    ({phoneNumber}) => lastTenDigits(phoneNumber),
  )

/** The phone numbers of all accounts. When reading the contacts of many users, call this once for all. */
export const readPhoneBook = (database: Database): PhoneBook =>
  toPhoneBook(
    Object.entries(database.read<Record<string, UserSettings>>('userSettings') ?? {}).map(
      ([id, {phoneNumber}]) => [id, phoneNumber],
    ),
  )

/**
 * Returns the user's contacts who have an account, with their names in the user's address book. Skips
 * contacts if either user has blocked the other. Numbers without a country code also match by their last
 * ten digits. Numbers with one have to match completely, because these digits may be the same in another
 * country.
 */
export function readContactNames(
  database: Database,
  userId: string,
  phoneBook = readPhoneBook(database),
) {
  const uploaded = Object.entries(readUploadedNumbers(database, userId))
  const {phoneNumber: ownNumber} = readSettings(database, userId)
  const whole = new Map(uploaded.map(([key, name]) => [numberOfKey(key, ownNumber), name || key]))
  const local = new Map(
    uploaded
      .filter(([key]) => !key.startsWith('+'))
      .map(([key, name]) => [lastTenDigits(key), name || key]),
  )
  const lastDigits = new Set([...local.keys(), ...Array.from(whole.keys(), lastTenDigits)])
  const candidates = [...lastDigits].flatMap(digits => phoneBook.get(digits) ?? [])
  const contacts = new Map<string, string>()
  for (const {id, phoneNumber} of candidates.sort((one, other) => one.order - other.order)) {
    const name = whole.get(phoneNumber) ?? local.get(lastTenDigits(phoneNumber))
    if (name === undefined || id === userId || hasBlockBetween(database, id, userId)) continue
    contacts.set(id, name)
  }
  return contacts
}

/** These digits are the same with and without a country code. */
const lastFourDigits = (phoneNumber: string) => phoneNumber.slice(-4)

/** Lists the users who have uploaded one of these people as a contact. */
export function listUploaders(database: Database, people: PhoneBook) {
  // Compares the last digits first, because matching everybody's contacts exactly is slow.
  const endings = new Set(Array.from(people.keys(), lastFourDigits))
  const mayInclude = (contacts: UploadedContacts) =>
    Object.values(contacts).some(numbers =>
      Object.keys(numbers).some(number => endings.has(lastFourDigits(number))),
    )
  return Object.entries(database.read<Record<string, UploadedContacts>>('uploadedContacts') ?? {})
    .filter(([, contacts]) => mayInclude(contacts))
    .map(([userId]) => userId)
    .filter(userId => readContactNames(database, userId, people).size > 0)
}

export const readContactIds = (database: Database, userId: string) =>
  new Set(readContactNames(database, userId).keys())
