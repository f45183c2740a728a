import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

/** A member's private information, readable only by the group's leaders and the member. */
export type MemberPrivateInfo = {
  addressCity?: string
  addressLine1?: string
  addressLine2?: string
  addressState?: string
  addressZip?: string
  /** YYYY-MM-DD */
  birthDate?: string
  /** By question id. */
  customResponses?: Record<string, string>
  email?: string
  emergencyContactName?: string
  emergencyContactPhoneNumber?: string
  emergencyContactRelationship?: string
  /** A key of `GenderOptions`. */
  gender?: string
  ghin?: string
  phoneNumber?: string
}

const genderOption = (textKey: TextKey) => ({
  get label() {
    return t(textKey)
  },
})

export const GenderOptions: Readonly<Record<string, {label: string}>> = {
  male: genderOption('newMemberOnboardings:genderMale'),
  female: genderOption('newMemberOnboardings:genderFemale'),
  nonBinary: genderOption('newMemberOnboardings:genderNonBinary'),
  decline: genderOption('newMemberOnboardings:genderDecline'),
}
