import {pick} from 'es-toolkit/object/pick'
import {pickBy} from 'es-toolkit/object/pickBy'
import type {MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import type {NewMemberSettings} from '@/model/groups/profile/communityProfileRecord'
import type {PrivateInfoFormValues} from './PrivateInfoSchema'

type Account = {email: string; phoneNumber: string}

/** What the form starts from: the account's own address and number, and what the group asks. */
export const startForm = (
  settings: NewMemberSettings,
  {email, phoneNumber}: Account,
  answers: MemberPrivateInfo,
): PrivateInfoFormValues => {
  const [birthYear = '', birthMonth = '', birthDay = ''] = (answers.birthDate ?? '').split('-')
  const text = (field: keyof Omit<MemberPrivateInfo, 'customResponses'>) => answers[field] ?? ''
  return {
    addressCity: text('addressCity'),
    addressLine1: text('addressLine1'),
    addressLine2: text('addressLine2'),
    addressState: text('addressState'),
    addressZip: text('addressZip'),
    birthDay,
    birthMonth,
    birthYear,
    customQuestions: settings.customQuestions ?? {},
    customResponses: answers.customResponses ?? {},
    email,
    emergencyContactName: text('emergencyContactName'),
    emergencyContactPhoneNumber: text('emergencyContactPhoneNumber'),
    emergencyContactRelationship: text('emergencyContactRelationship'),
    gender: text('gender'),
    ghin: text('ghin'),
    phoneNumber: phoneNumber || text('phoneNumber'),
    showBirthDate: Boolean(settings.birthDate),
    showEmail: true,
    showEmergencyContact: Boolean(settings.emergencyContact),
    showGender: Boolean(settings.gender),
    showGhin: Boolean(settings.ghin),
    showMailingAddress: Boolean(settings.mailingAddress),
    showPhoneNumber: Boolean(settings.phoneNumber),
  }
}

const birthParts = ['birthDay', 'birthMonth', 'birthYear'] as const

/** What the record doesn't hold: the rest may have been changed on another phone meanwhile. */
export const findNewAnswers = (
  values: PrivateInfoFormValues,
  answers: MemberPrivateInfo,
): Partial<PrivateInfoFormValues> => {
  const {email = '', phoneNumber = ''} = answers
  const stored = startForm({}, {email, phoneNumber}, answers)
  const news = pickBy(
    values,
    (value, field) => typeof value === 'string' && value !== stored[field],
  )
  return {
    ...news,
    // A date is one answer.
    ...(birthParts.some(part => part in news) && pick(values, birthParts)),
    customResponses: Object.fromEntries(
      Object.entries(values.customResponses).filter(
        ([id, text]) => text !== stored.customResponses[id],
      ),
    ),
  }
}

/** What the record will hold once the answers are stored. */
export const answersOf = (values: PrivateInfoFormValues): MemberPrivateInfo => {
  const {birthDay, birthMonth, birthYear, customQuestions: _, ...answers} = values
  const birthDate = [birthYear, birthMonth.padStart(2, '0'), birthDay.padStart(2, '0')].join('-')
  return {...answers, birthDate: birthYear && birthDate}
}
