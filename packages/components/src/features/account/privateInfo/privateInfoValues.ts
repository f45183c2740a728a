import {pick} from 'es-toolkit/object/pick'
import {pickBy} from 'es-toolkit/object/pickBy'
import type {MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import type {NewMemberSettings} from '@/model/groups/profile/communityProfileRecord'
import type {PrivateInfoFormValues} from './PrivateInfoSchema'

type Account = {email: string; phoneNumber: string}

/**
 * Initial form values: the account's email address and phone number, the stored answers, and the group's
 * questions.
 */
export const getInitialValues = (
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

/** Only answers that differ from the record: the others may have changed on another device. */
export const findChangedAnswers = (
  values: PrivateInfoFormValues,
  answers: MemberPrivateInfo,
): Partial<PrivateInfoFormValues> => {
  const {email = '', phoneNumber = ''} = answers
  const stored = getInitialValues({}, {email, phoneNumber}, answers)
  const changed = pickBy(
    values,
    (value, field) => typeof value === 'string' && value !== stored[field],
  )
  return {
    ...changed,
    // The parts of a date are sent together.
    ...(birthParts.some(part => part in changed) && pick(values, birthParts)),
    customResponses: Object.fromEntries(
      Object.entries(values.customResponses).filter(
        ([id, text]) => text !== stored.customResponses[id],
      ),
    ),
  }
}

/** The record as it will be after saving the answers. */
export const toPrivateInfo = (values: PrivateInfoFormValues): MemberPrivateInfo => {
  const {birthDay, birthMonth, birthYear, customQuestions: _, ...answers} = values
  const birthDate = [birthYear, birthMonth.padStart(2, '0'), birthDay.padStart(2, '0')].join('-')
  return {...answers, birthDate: birthYear && birthDate}
}
