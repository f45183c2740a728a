import {isWrittenWithoutBlanks} from '../../translations/textHelpers.ts'
import type {NamedPerson} from './nameHelpers.ts'

/** 佐藤 健 has the family name in the first field, unless the full name tells otherwise. */
export const isFamilyNameFirst = ({firstName = '', fullName, lastName = ''}: NamedPerson) =>
  isWrittenWithoutBlanks(firstName) && !(lastName && fullName === `${lastName} ${firstName}`)

/** For services that greet by the first name and file by the last. */
export const givenAndFamilyName = (person: NamedPerson): [given: string, family: string] => {
  const {firstName = '', lastName = ''} = person
  return lastName && isFamilyNameFirst(person) ? [lastName, firstName] : [firstName, lastName]
}
