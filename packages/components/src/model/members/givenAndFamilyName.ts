import {isWrittenWithoutSpaces} from '../../translations/textHelpers.ts'
import type {NamedPerson} from './nameHelpers.ts'

/**
 * Japanese names such as 佐藤 健 have the family name in `firstName`, unless the order in `fullName`
 * says otherwise.
 */
export const isFamilyNameFirst = ({firstName = '', fullName, lastName = ''}: NamedPerson) =>
  isWrittenWithoutSpaces(firstName) && !(lastName && fullName === `${lastName} ${firstName}`)

/** For services such as Stripe that require given and family name. */
export const givenAndFamilyName = (person: NamedPerson): [given: string, family: string] => {
  const {firstName = '', lastName = ''} = person
  return lastName && isFamilyNameFirst(person) ? [lastName, firstName] : [firstName, lastName]
}
