import {isJapanese} from '@/translations/isJapanese'
import {isWrittenWithoutSpaces} from '@/translations/textHelpers'
import {isFamilyNameFirst} from './givenAndFamilyName'
import {CombineFirstAndLastName, type NamedPerson} from './nameHelpers'

const isKorean = (name: string) => /^[\uac00-\ud7a3]+$/.test(name)
const isChinese = (name: string) => /^[\u3005-\u3007\u3400-\u9fff\uf900-\ufaff]+$/.test(name)

/** Korean family names are shorter, and come first, whichever field people enter them in. */
const hasKoreanFamilyName = (name: string, otherName: string) =>
  isKorean(name) && isKorean(otherName) && name.length < otherName.length

/** Names in kanji and Korean names start with the family name: 田中 由紀, but Yuki Tanaka. */
export const combineGivenAndFamilyName = (givenName: string, familyName: string) =>
  isChinese(familyName) || isKorean(familyName)
    ? CombineFirstAndLastName(familyName, givenName)
    : CombineFirstAndLastName(givenName, familyName)

/**
 * Combines the new names in the same order as the old full name, which may start with the last
 * name. So do Chinese and Japanese names that are entered for the first time, or replace a name in Latin letters.
 * Japanese forms ask for the family name first, and store it as `firstName`, unless that is the given name.
 */
export const combineNamesInSameOrder = (
  stored: NamedPerson,
  newFirstName: string,
  newLastName: string,
) => {
  const {firstName, fullName, lastName} = stored
  const hasGivenNameFirst = !isJapanese() || (firstName && !isFamilyNameFirst(stored))
  const isInSameScript =
    lastName && isWrittenWithoutSpaces(lastName) === isWrittenWithoutSpaces(newLastName)
  const hadLastNameFirst = isInSameScript
    ? firstName && fullName === CombineFirstAndLastName(lastName, firstName)
    : // Many Japanese given names are written in kana, as in 山田 さくら.
      hasGivenNameFirst && isWrittenWithoutSpaces(newFirstName) && isChinese(newLastName)
  const startsWithLastName =
    hasKoreanFamilyName(newLastName, newFirstName) ||
    (hadLastNameFirst && !hasKoreanFamilyName(newFirstName, newLastName))
  return startsWithLastName
    ? CombineFirstAndLastName(newLastName, newFirstName)
    : CombineFirstAndLastName(newFirstName, newLastName)
}
