import {isEmailAddress} from '../../components/src/model/auth/isEmailAddress.ts'
import {type Check, isText} from './checks.ts'
import {InvalidValueError, isValidKey} from './database/values.ts'

/**
 * Validates data from clients by its field names, because the app renders records without further checks: an
 * object instead of a text, or a name of several megabytes, would crash it for everybody who sees the record.
 */

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

const text =
  (maxLength: number): Check =>
  value =>
    typeof value === 'string' && value.length <= maxLength

/** Line breaks and bidirectional marks could make a name look like something else. */
const controlCharacters = /[\p{Cc}\u061c\u200e\u200f\u2028-\u202e\u2066-\u2069]/u
/** A name of invisible characters would show as an empty row, which users can't press or report. */
const visibleCharacter = /[^\p{Z}\p{Cf}\p{Default_Ignorable_Code_Point}\u2800]/u
const singleLine: Check = value =>
  text(250)(value) &&
  !controlCharacters.test(String(value)) &&
  (String(value).trim() === '' || visibleCharacter.test(String(value)))

const id = text(768)
/** Rejects URLs that run scripts, and long data: URLs, which everybody would load with the record. */
const url: Check = value =>
  text(4000)(value) && !/^\s*(javascript|vbscript|data:(?!image\/))/i.test(String(value))
/** Accepts a data: URL, because the back end stores a video's thumbnail as a file. */
const videoThumbnail: Check = value =>
  text(2_000_000)(value) && (String(value).startsWith('data:image/') || url(value))
const number: Check = value => Number.isFinite(value) || (isRecord(value) && '.sv' in value)

/** The app adds them to dates: a fraction or a huge number would crash it. */
const days: Check = value => Number.isInteger(value) && Math.abs(Number(value)) <= 36_500

/** Thousands of entries, such as poll options, would freeze the app for everybody who loads the record. */
const limitedRecord: Check = value =>
  Array.isArray(value) || !isRecord(value) || Object.keys(value).length <= 500

const checkFields = (names: string, check: Check) =>
  names.split(' ').map(name => [name, check] as const)

const checks = new Map<string, Check>([
  ...checkFields(
    'albumName chatName communityName eventName fullName firstName lastName',
    singleLine,
  ),
  ...checkFields('locationName name title visibleName', singleLine),
  ...checkFields('code color currency icon label symbol timezone type', singleLine),
  ...checkFields('email', value => value === '' || (isText(value) && isEmailAddress(value))),
  ...checkFields('aboutMe bio description goals notes requirements text valueString', text(10_000)),
  ...checkFields('attendeeQuestions prompt question testimonialText', text(2000)),
  ...checkFields('content', text(20_000)),
  ...checkFields('body', text(100_000)),
  ...checkFields('avatar image imageUri link profileLink uri url video', url),
  ...checkFields('id', id),
  // Billing periods are calculated from it, which fails for a fraction.
  ...checkFields('freeTrialEnd', Number.isInteger),
  ...checkFields('guests media mentions options registrationTypes', limitedRecord),
  ...checkFields('dimensionsHeight dimensionsWidth imageHeight imageWidth order rating', number),
])

/** The app uses ids in database paths: an invalid key would crash it. */
const key: Check = value => value === '' || (typeof value === 'string' && isValidKey(value))

/**
 * Checks by the ending of the field name. The patterns only match short names, because random record ids,
 * which have at least 20 characters, can end in the same letters.
 */
const checksByEnding: readonly (readonly [RegExp, Check])[] = [
  [/^.{0,17}Id$|^(announcementThread|duplicateFromEvent|stripeConnectAccount)Id$/, key],
  [/^.{0,16}Url$|^link(?!Preview)[A-Z].{0,14}$/, url],
  [/^timestamp|(Timestamp|InCents)$/, number],
  [/(Num|Duration)Days$/, days],
]

const checkOf = (name: string) =>
  checks.get(name) ?? checksByEnding.find(([ending]) => ending.test(name))?.[1]

const maxTextLength = 10_000
const isShort: Check = value => typeof value !== 'string' || value.length <= maxTextLength

/** The largest timestamp that `Date` supports: the app would crash on a later one. */
const maxTimestamp = 8.64e15
const isInDateRange: Check = value => typeof value !== 'number' || Math.abs(value) <= maxTimestamp

/** Throws if the value, or one nested in it, doesn't fit its field name. */
export function validateFields(value: unknown, name: string, holder = ''): void {
  if (value === null || value === undefined) return
  const check =
    holder === 'thumbnail' && name === 'url' ? videoThumbnail : (checkOf(name) ?? isShort)
  const isValid = check(value) && isInDateRange(value)
  if (!isValid) throw new InvalidValueError(`"${name}" has an invalid value`, name)
  if (!isRecord(value)) return
  for (const [key, child] of Object.entries(value)) {
    validateFields(child, Array.isArray(value) ? '' : key, name)
  }
}
