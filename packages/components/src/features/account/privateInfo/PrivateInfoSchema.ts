import {z} from 'zod'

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

const required = z.string('Required').trim().min(1, 'Required')

const wholeNumber = (name: string, min: number, max: number, rangeMessage?: string) =>
  required.refine(
    text => /^\d+$/.test(text) && Number(text) >= min && Number(text) <= max,
    rangeMessage ?? `${name} must be between ${min} and ${max}`,
  )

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
      email: required.refine(
        text => text === '' || z.email().safeParse(text).success,
        'This must be a valid email',
      ),
      ...(values.showBirthDate && {
        birthDay: wholeNumber('Day', 1, 31),
        birthMonth: wholeNumber('Month', 1, 12),
        birthYear: wholeNumber('Year', thisYear - 120, thisYear, 'Invalid'),
      }),
      ...(values.showEmergencyContact && {
        emergencyContactName: required,
        emergencyContactPhoneNumber: required,
        emergencyContactRelationship: required,
      }),
      ...(values.showGender && {gender: required}),
      ...(values.showGhin && {ghin: z.string().regex(/^(\d{7})?$/, 'Invalid')}),
      ...(values.showMailingAddress && {
        addressCity: required,
        addressLine1: required,
        addressState: required.refine(
          text => text === '' || [...text].length === 2,
          'Invalid state',
        ),
        addressZip: required,
      }),
      ...(values.showPhoneNumber && {phoneNumber: required}),
    })
    .refine(
      () =>
        !values.showBirthDate ||
        Number(values.birthDay) <= lastDayOf(values.birthYear, values.birthMonth),
      {message: 'Invalid', path: ['birthDay']},
    )
}
