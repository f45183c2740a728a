import {isEmailAddress} from '@/model/auth/isEmailAddress'
import {t} from '@/translations/translate'
import {japaneseCharacters} from '@/ui/text/japanese'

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

/** What is wrong with an answer, in the reader's language. */
type Check = (answer: string) => string | undefined

const isInvalid = () => t('newMemberOnboardings:invalid')

/** Somebody who has answered nothing hears that alone. */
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

/** Of a month in a year, as far as they are known. */
const daysOfMonth = (month: number, year: number) =>
  month >= 1 && month <= 12 ? new Date(year || 2000, month, 0).getDate() : 31

/** Two letters stand for a state; Japanese write their prefecture out. */
const stateName = new RegExp(`^(..|[${japaneseCharacters}]{2,4})$`, 'u')

/** A hidden question can't be answered, so only those that show are checked. */
const checksOf = (values: PrivateInfoFormValues): Partial<Record<PrivateInfoField, Check>> => {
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
        stateName.test(text) ? undefined : t('newMemberOnboardings:invalidState'),
      ),
      addressZip: required(),
    }),
    ...(values.showPhoneNumber && {phoneNumber: required()}),
  }
}

type Issue = {message: string; path: string[]}

/** The rules for what the group asks. Each answer has one issue at most. */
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
      ...Object.entries(checksOf(values)).flatMap(([field, check]) =>
        findIssues([field], texts[field], check),
      ),
    ]
    return issues.length > 0 ? {error: {issues}} : {}
  },
})
