import {resolveDefaultCountry} from '@/model/auth/phoneVerification/number/defaultCountry'
import {isJapanese} from '@/translations/isJapanese'
import {TranslationEngine} from '@/translations/TranslationEngine'
import type {PrivateInfoField, PrivateInfoFormValues} from './PrivateInfoSchema'

type IsShown = (values: PrivateInfoFormValues) => boolean

const always: IsShown = () => true
const withAddress: IsShown = ({showMailingAddress}) => showMailingAddress
const withBirthday: IsShown = ({showBirthDate}) => showBirthDate
const withContact: IsShown = ({showEmergencyContact}) => showEmergencyContact

/** Japanese dates start with the year, and Japanese addresses with the postal code. */
export const birthdayOrder = () =>
  isJapanese() ? (['year', 'month', 'day'] as const) : (['month', 'day', 'year'] as const)

const birthdayFields = {day: 'birthDay', month: 'birthMonth', year: 'birthYear'} as const
const addressFields = [
  'addressLine1',
  'addressLine2',
  'addressCity',
  'addressState',
  'addressZip',
] as const
const japaneseAddressFields = [
  'addressZip',
  'addressState',
  'addressCity',
  'addressLine1',
  'addressLine2',
] as const

/** The order in which the keyboard's return key moves through the fields. */
const listFields = (): readonly (readonly [PrivateInfoField, IsShown])[] => [
  ['email', always],
  ['ghin', ({showGhin}) => showGhin],
  ...birthdayOrder().map(part => [birthdayFields[part], withBirthday] as const),
  ['phoneNumber', ({showPhoneNumber}) => showPhoneNumber],
  ['emergencyContactName', withContact],
  ['emergencyContactPhoneNumber', withContact],
  ['emergencyContactRelationship', withContact],
  ...(isJapanese() ? japaneseAddressFields : addressFields).map(
    name => [name, withAddress] as const,
  ),
]

/** The group's custom questions come last, each named by its question id. */
export const findNextField = (field: string, values: PrivateInfoFormValues) => {
  const fields = [
    ...listFields()
      .filter(([, isShown]) => isShown(values))
      .map(([name]) => name),
    ...Object.keys(values.customQuestions).map(id => `customResponses.${id}` as const),
  ]
  return fields[fields.findIndex(name => name === field) + 1]
}

/** US states are entered as two letters. Elsewhere, people write "NSW", "Bayern" or 東京都. */
export const hasStateCodes = () => {
  const {region} = resolveDefaultCountry(TranslationEngine.language)
  return !isJapanese() && ['', 'US'].includes(region)
}

const fullLengths: Partial<Record<PrivateInfoField, number>> = {
  addressState: 2,
  birthDay: 2,
  birthMonth: 2,
  birthYear: 4,
  emergencyContactPhoneNumber: 12,
  phoneNumber: 12,
}

/** Whether the text has its full length, so that the focus can move to the next field. */
export const isFieldFull = (field: PrivateInfoField, text: string) => {
  if (field === 'addressState' && !hasStateCodes()) return false
  // The length of international numbers differs by country.
  return !/^(\+|00)/.test(text) && text.length === fullLengths[field]
}
