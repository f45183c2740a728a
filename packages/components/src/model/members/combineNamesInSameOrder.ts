import {isJapanese} from '@/translations/isJapanese'
import {CombineFirstAndLastName, type NamedPerson} from './nameHelpers'

const isChineseOrKorean = (name: string) =>
  /^[\u3005-\u3007\u3400-\u9fff\uac00-\ud7a3\uf900-\ufaff]+$/.test(name)

/**
 * Whether users enter a name such as 최 민호 as first name 민호 and last name 최 for the first time. Japanese forms
 * ask for the family name first, and store it as `firstName`.
 */
const isFirstEastAsianName = (stored: NamedPerson, firstName: string, lastName: string) =>
  !isJapanese() &&
  isChineseOrKorean(firstName) &&
  isChineseOrKorean(lastName) &&
  (!stored.lastName || (stored.firstName === lastName && stored.lastName === firstName))

/**
 * Combines the new names in the same order as the old full name, which may start with the last
 * name.
 */
export const combineNamesInSameOrder = (
  stored: NamedPerson,
  newFirstName: string,
  newLastName: string,
) => {
  const {firstName, fullName, lastName} = stored
  const hadLastNameFirst =
    firstName && lastName && fullName === CombineFirstAndLastName(lastName, firstName)
  return hadLastNameFirst || isFirstEastAsianName(stored, newFirstName, newLastName)
    ? CombineFirstAndLastName(newLastName, newFirstName)
    : CombineFirstAndLastName(newFirstName, newLastName)
}
