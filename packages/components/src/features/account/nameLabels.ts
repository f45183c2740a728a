import {isFamilyNameFirst} from '@/model/members/givenAndFamilyName'
import type {NamedPerson} from '@/model/members/nameHelpers'
import {isJapanese} from '@/translations/isJapanese'

const defaultLabels = {
  firstName: 'userProfile:firstName',
  lastName: 'userProfile:lastName',
} as const
const swappedLabels = {
  firstName: 'userProfile:lastName',
  lastName: 'userProfile:firstName',
} as const

/**
 * Labels of the two name fields. In Japanese, the translations call the first field the family name. They are
 * swapped for users whose first field holds the given name, as in "Kenji Morita".
 */
export const nameLabelsFor = (person: NamedPerson) =>
  !isJapanese() || !person.firstName || isFamilyNameFirst(person) ? defaultLabels : swappedLabels
