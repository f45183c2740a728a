import type {MaterialIconName} from '../../../ui/icons/MaterialIcon'
import type {TextKey} from '../../../translations/textKeys'
import {t} from '../../../translations/translate'

/** What one member told a group's leaders; every field is a text. */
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

type GenderOption = {icon?: MaterialIconName; label: string}

const genderOption = (textKey: TextKey, icon?: MaterialIconName): GenderOption => ({
  icon,
  get label() {
    return t(textKey)
  },
})

export const GenderOptions: Readonly<Record<string, GenderOption>> = {
  male: genderOption('newMemberOnboardings:genderMale', 'gender-male'),
  female: genderOption('newMemberOnboardings:genderFemale', 'gender-female'),
  nonBinary: genderOption('newMemberOnboardings:genderNonBinary', 'gender-non-binary'),
  decline: genderOption('newMemberOnboardings:genderDecline'),
}
