import {combineNamesInSameOrder} from '@/model/members/combineNamesInSameOrder'
import type {NamedPerson} from '@/model/members/nameHelpers'
import {IsValidName} from '@/model/members/personName'

export const EditUserProfileError = {
  NONE: 0,
  INVALID_FIRST_NAME: 1,
  INVALID_LAST_NAME: 2,
  SERVER_ERROR: 3,
} as const
export type EditUserProfileError = (typeof EditUserProfileError)[keyof typeof EditUserProfileError]

type ProfileTexts = {
  aboutMe: string
  firstName: string
  interests: string
  lastName: string
}

export const trimTexts = ({aboutMe, firstName, interests, lastName}: ProfileTexts) => ({
  aboutMe: aboutMe.trim(),
  firstName: firstName.trim(),
  interests: interests.trim(),
  lastName: lastName.trim(),
})

/** The last name is optional. */
export const checkNames = ({firstName, lastName}: ProfileTexts): EditUserProfileError => {
  if (!IsValidName(firstName)) return EditUserProfileError.INVALID_FIRST_NAME
  if (lastName && !IsValidName(lastName)) return EditUserProfileError.INVALID_LAST_NAME
  return EditUserProfileError.NONE
}

/** Includes only fields that the user has changed, since the others may have been edited elsewhere. */
export const toSettings = (
  {aboutMe, firstName, interests, lastName}: ProfileTexts,
  {
    hasLongFormFields,
    stored,
  }: {
    hasLongFormFields: boolean
    stored: NamedPerson & Pick<ProfileTexts, 'aboutMe' | 'interests'>
  },
) => ({
  ...((firstName !== stored.firstName || lastName !== stored.lastName) && {
    firstName,
    fullName: combineNamesInSameOrder(stored, firstName, lastName),
    lastName,
  }),
  ...(hasLongFormFields && aboutMe !== stored.aboutMe && {bio: aboutMe}),
  ...(hasLongFormFields && interests !== stored.interests && {goals: interests}),
})
