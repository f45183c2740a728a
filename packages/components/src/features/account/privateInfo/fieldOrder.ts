import {isJapanese} from '@/translations/isJapanese'
import type {PrivateInfoField, PrivateInfoFormValues} from './PrivateInfoSchema'

type Shown = (values: PrivateInfoFormValues) => boolean

const always: Shown = () => true
const withAddress: Shown = ({showMailingAddress}) => showMailingAddress
const withBirthday: Shown = ({showBirthDate}) => showBirthDate
const withContact: Shown = ({showEmergencyContact}) => showEmergencyContact

/** A date and an address begin with the largest in Japanese. */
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

/** The way of the keyboard's return key. */
const listFields = (): readonly (readonly [PrivateInfoField, Shown])[] => [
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

/** Answers to the group's own questions come last, each under its question's id. */
export const findNextField = (field: string, values: PrivateInfoFormValues) => {
  const fields = [
    ...listFields()
      .filter(([, isShown]) => isShown(values))
      .map(([name]) => name),
    ...Object.keys(values.customQuestions).map(id => `customResponses.${id}` as const),
  ]
  return fields[fields.findIndex(name => name === field) + 1]
}

const fullLengths: Partial<Record<PrivateInfoField, number>> = {
  addressState: 2,
  birthDay: 2,
  birthMonth: 2,
  birthYear: 4,
  emergencyContactPhoneNumber: 12,
  phoneNumber: 12,
}

/** Whether nothing more is to be typed there, so that the next field may take over. */
export const isFieldFull = (field: PrivateInfoField, text: string) => {
  // A Japanese prefecture begins with two letters of its sound.
  if (field === 'addressState' && isJapanese()) return false
  return text.length === fullLengths[field]
}
