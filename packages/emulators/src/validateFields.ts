import {isEmailAddress} from '../../components/src/model/auth/isEmailAddress.ts'
import {type Check, isText} from './checks.ts'
import {InvalidValueError, isValidKey} from './database/values.ts'

/**
 * Everybody's screens draw a record as it stands: one list in the place of a text, or a name of
 * megabytes, would close them for all. So whatever comes from outside, by path or by call, has to be
 * what its field's name says.
 */

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

const text =
  (longest: number): Check =>
  value =>
    typeof value === 'string' && value.length <= longest

/** Lines, and marks that turn the direction of writing, would dress a name up as something else. */
const controlCharacters = /[\p{Cc}\u061c\u200e\u200f\u2028-\u202e\u2066-\u2069]/u
/** A name of invisible signs alone would leave an empty row, which nobody can press or report. */
const visibleCharacter = /[^\p{Z}\p{Cf}\p{Default_Ignorable_Code_Point}\u2800]/u
const singleLine: Check = value =>
  text(250)(value) &&
  !controlCharacters.test(String(value)) &&
  (String(value).trim() === '' || visibleCharacter.test(String(value)))

const id = text(768)
/** No address runs anything, nor is one a picture of megabytes, which everybody loads who sees the record. */
const url: Check = value =>
  text(4000)(value) && !/^\s*(javascript|vbscript|data:(?!image\/))/i.test(String(value))
/** A video's still comes with the call that tells of the video, and is stored as a file. */
const videoThumbnail: Check = value =>
  text(2_000_000)(value) && (String(value).startsWith('data:image/') || url(value))
const number: Check = value => Number.isFinite(value) || (isRecord(value) && '.sv' in value)

/** Screens count them on from a day: half a day, or more than calendars have, closes them. */
const days: Check = value => Number.isInteger(value) && Math.abs(Number(value)) <= 36_500

/** Every reader gets all of it: ten thousand choices would close a chat as surely as a broken one. */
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
  ...checkFields('guests media mentions options registrationTypes', limitedRecord),
  ...checkFields('dimensionsHeight dimensionsWidth imageHeight imageWidth order rating', number),
])

/** Phones look up what an id names: one that can't be a step of a path closes them. */
const key: Check = value => value === '' || (typeof value === 'string' && isValidKey(value))

/**
 * Most fields are called by what they hold. Records are also kept by random ids, and some of these end
 * in the same letters: all of them have 20 signs or more, and few names have.
 */
const checksByEnding: readonly (readonly [RegExp, Check])[] = [
  [/^.{0,17}Id$|^(announcementThread|duplicateFromEvent|stripeConnectAccount)Id$/, key],
  [/^.{0,16}Url$|^link(?!Preview)[A-Z].{0,14}$/, url],
  [/^timestamp|(Timestamp|InCents)$/, number],
  [/(Num|Duration)Days$/, days],
]

const checkOf = (name: string) =>
  checks.get(name) ?? checksByEnding.find(([ending]) => ending.test(name))?.[1]

const longestText = 10_000
const isShort: Check = value => typeof value !== 'string' || value.length <= longestText

/** The last millisecond that a date can show: screens that are given a later one close. */
const largestNumber = 8.64e15
const isCountable: Check = value => typeof value !== 'number' || Math.abs(value) <= largestNumber

/** Throws for what isn't what the name of its field says, at any depth. */
export function validateFields(value: unknown, name: string, holder = ''): void {
  if (value === null || value === undefined) return
  const check =
    holder === 'thumbnail' && name === 'url' ? videoThumbnail : (checkOf(name) ?? isShort)
  const isSound = check(value) && isCountable(value)
  if (!isSound) throw new InvalidValueError(`"${name}" is not what this field holds`, name)
  if (!isRecord(value)) return
  for (const [key, child] of Object.entries(value)) {
    validateFields(child, Array.isArray(value) ? '' : key, name)
  }
}
