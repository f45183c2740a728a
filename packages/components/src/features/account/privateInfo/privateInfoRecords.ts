import type {MaterialIconName} from '../../../ui/icons/MaterialIcon'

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

export const GenderOptions: Readonly<Record<string, GenderOption>> = {
  male: {icon: 'gender-male', label: 'Male'},
  female: {icon: 'gender-female', label: 'Female'},
  nonBinary: {icon: 'gender-non-binary', label: 'Non-binary'},
  decline: {label: 'Prefer not to say'},
}
