import {isFamilyNameFirst} from '@/model/members/givenAndFamilyName'
import type {NamedPerson} from '@/model/members/nameHelpers'
import {isJapanese} from '@/translations/isJapanese'

const asWritten = {firstName: 'userProfile:firstName', lastName: 'userProfile:lastName'} as const
const turned = {firstName: 'userProfile:lastName', lastName: 'userProfile:firstName'} as const

/**
 * What stands above the two fields of a name. Whoever writes their name in Japanese has the family name
 * in the first one, and reads so; in a name like "Kenji Morita" it is the other.
 */
export const nameLabelsFor = (person: NamedPerson) =>
  !isJapanese() || !person.firstName || isFamilyNameFirst(person) ? asWritten : turned
