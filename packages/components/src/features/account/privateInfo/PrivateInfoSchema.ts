import {z} from 'zod'
import {t} from '../../../translations/translate'
import {japaneseCharacters} from '../../../ui/text/japanese'

/** The form's answers, with the flags that say which of them the group asks for. */
export type PrivateInfoFormValues = {
  addressCity: string
  addressLine1: string
  addressLine2: string
  addressState: string
  addressZip: string
  birthDay: string
  birthMonth: string
  birthYear: string
  /** Question texts by id; never edited. */
  customQuestions: Record<string, string>
  /** Answers by question id. */
  customResponses: Record<string, string>
  email: string
  emergencyContactName: string
  emergencyContactPhoneNumber: string
  emergencyContactRelationship: string
  gender: string
  ghin: string
  phoneNumber: string
  showBirthDate: boolean
  showEmail: boolean
  showEmergencyContact: boolean
  showGender: boolean
  showGhin: boolean
  showMailingAddress: boolean
  showPhoneNumber: boolean
}

export type PrivateInfoField = Exclude<
  {
    [Field in keyof PrivateInfoFormValues]: PrivateInfoFormValues[Field] extends string
      ? Field
      : never
  }[keyof PrivateInfoFormValues],
  undefined
>

const isMissing = {error: () => t('shared:required')}
const isInvalid = {error: () => t('newMemberOnboardings:invalid')}
const required = z.string(isMissing).trim().min(1, isMissing)

const wholeNumber = (name: 'day' | 'month' | 'year', min: number, max: number) =>
  required.refine(text => /^\d+$/.test(text) && Number(text) >= min && Number(text) <= max, {
    error: () =>
      name === 'year'
        ? t('newMemberOnboardings:invalid')
        : t('newMemberOnboardings:outOfRange', {max, min, name: t(`newMemberOnboardings:${name}`)}),
  })

/** Two letters stand for a state; Japanese write their prefecture out. */
const stateName = new RegExp(`^(..|[${japaneseCharacters}]{2,4})$`, 'u')

const lastDayOf = (year: string, month: string) =>
  new Date(Date.UTC(Number(year), Number(month), 0)).getUTCDate()

/** A hidden question can't be answered, so only those that show are checked. */
export const PrivateInfoSchema = (values: PrivateInfoFormValues) => {
  const thisYear = new Date().getFullYear()
  return z
    .object({
      customResponses: z.object(
        Object.fromEntries(Object.keys(values.customQuestions).map(id => [id, required])),
      ),
      email: required.refine(text => text === '' || z.email().safeParse(text).success, {
        error: () => t('newMemberOnboardings:emailNotValid'),
      }),
      ...(values.showBirthDate && {
        birthDay: wholeNumber('day', 1, 31),
        birthMonth: wholeNumber('month', 1, 12),
        birthYear: wholeNumber('year', thisYear - 120, thisYear),
      }),
      ...(values.showEmergencyContact && {
        emergencyContactName: required,
        emergencyContactPhoneNumber: required,
        emergencyContactRelationship: required,
      }),
      ...(values.showGender && {gender: required}),
      ...(values.showGhin && {ghin: z.string().regex(/^(\d{7})?$/, isInvalid)}),
      ...(values.showMailingAddress && {
        addressCity: required,
        addressLine1: required,
        addressState: required.refine(text => text === '' || stateName.test(text), {
          error: () => t('newMemberOnboardings:invalidState'),
        }),
        addressZip: required,
      }),
      ...(values.showPhoneNumber && {phoneNumber: required}),
    })
    .refine(
      () =>
        !values.showBirthDate ||
        Number(values.birthDay) <= lastDayOf(values.birthYear, values.birthMonth),
      {...isInvalid, path: ['birthDay']},
    )
}
