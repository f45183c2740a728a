import {combineNamesInSameOrder} from '@/model/members/combineNamesInSameOrder'
import {IsValidName} from '@/model/members/personName'

/** Editable profile fields, named as in the stored record. */
export type ProfileFields = {
  bio: string
  firstName: string
  goals: string
  lastName: string
  profileLink: string
}

export const validateProfile = ({firstName, lastName, profileLink}: ProfileFields) => {
  if (!firstName) return 'missingName'
  if (!IsValidName(firstName.trim()) || (lastName && !IsValidName(lastName.trim()))) return 'name'
  const link = profileLink.trim()
  return link && !/^https?:\/\//.test(link) ? 'link' : undefined
}

/** Updates the full name only if a name has changed. */
export const toChangedSettings = (
  changes: Partial<ProfileFields>,
  stored: Partial<ProfileFields> & {fullName?: string},
) => {
  const trimmed = Object.fromEntries(
    Object.entries(changes).map(([field, text]) => [field, text.trim()]),
  )
  const {firstName = '', lastName = ''}: Partial<ProfileFields> = {...stored, ...trimmed}
  const hasNewName = 'firstName' in changes || 'lastName' in changes
  return {
    ...trimmed,
    ...(hasNewName && {fullName: combineNamesInSameOrder(stored, firstName, lastName)}),
  }
}
