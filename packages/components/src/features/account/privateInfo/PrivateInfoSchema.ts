import {isEmailAddress} from '@/model/auth/isEmailAddress'
import {t} from '@/translations/translate'

/** The form's answers, with flags for the fields that the group asks for. */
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

/** Returns a translated error message, or undefined if the answer is valid. */
type Check = (answer: string) => string | undefined

const isInvalid = () => t('newMemberOnboardings:invalid')

/** An empty answer is only reported as missing, without running `check`. */
const required =
  (check?: Check): Check =>
  answer =>
    answer === '' ? t('shared:required') : check?.(answer)

const wholeNumber = (name: 'day' | 'month' | 'year', min: number, max: number) =>
  required(text => {
    if (/^\d+$/.test(text) && Number(text) >= min && Number(text) <= max) return undefined
    return name === 'year'
      ? isInvalid()
      : t('newMemberOnboardings:outOfRange', {max, min, name: t(`newMemberOnboardings:${name}`)})
  })

/** Allows 31 days without a valid month, and 29 in February without a year. */
const daysOfMonth = (month: number, year: number) =>
  month >= 1 && month <= 12 ? new Date(year || 2000, month, 0).getDate() : 31

/** Checks only the fields that are shown, since users can't correct hidden ones. */
const getChecks = (values: PrivateInfoFormValues): Partial<Record<PrivateInfoField, Check>> => {
  const thisYear = new Date().getFullYear()
  return {
    email: required(text =>
      isEmailAddress(text) ? undefined : t('newMemberOnboardings:emailNotValid'),
    ),
    ...(values.showBirthDate && {
      birthDay: wholeNumber(
        'day',
        1,
        daysOfMonth(Number(values.birthMonth), Number(values.birthYear)),
      ),
      birthMonth: wholeNumber('month', 1, 12),
      birthYear: wholeNumber('year', thisYear - 120, thisYear),
    }),
    ...(values.showEmergencyContact && {
      emergencyContactName: required(),
      emergencyContactPhoneNumber: required(),
      emergencyContactRelationship: required(),
    }),
    ...(values.showGender && {gender: required()}),
    ...(values.showGhin && {ghin: text => (/^(\d{7})?$/.test(text) ? undefined : isInvalid())}),
    ...(values.showMailingAddress && {
      addressCity: required(),
      addressLine1: required(),
      addressState: required(text =>
        text.length >= 2 ? undefined : t('newMemberOnboardings:invalidState'),
      ),
      addressZip: required(),
    }),
    ...(values.showPhoneNumber && {phoneNumber: required()}),
  }
}

type Issue = {message: string; path: string[]}

/** Validates the fields that the group asks for. Returns at most one issue per field. */
export const PrivateInfoSchema = (values: PrivateInfoFormValues) => ({
  safeParse: (answers: PrivateInfoFormValues): {error?: {issues: Issue[]}} => {
    const texts: Record<string, unknown> = {...answers}
    const findIssues = (path: string[], answer: unknown, check?: Check): Issue[] => {
      const message = check?.(String(answer ?? '').trim())
      return message ? [{message, path}] : []
    }
    const issues = [
      ...Object.keys(values.customQuestions).flatMap(id =>
        findIssues(['customResponses', id], answers.customResponses[id], required()),
      ),
      ...Object.entries(getChecks(values)).flatMap(([field, check]) =>
        findIssues([field], texts[field], check),
      ),
    ]
    return issues.length > 0 ? {error: {issues}} : {}
  },
})
