import type {MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import type {NewMemberSettings} from '@/model/groups/profile/communityProfileRecord'

type Question = Exclude<keyof NewMemberSettings, 'customQuestions' | 'ghin' | 'phoneNumber'>

const neededFields: Record<Question, readonly (keyof MemberPrivateInfo)[]> = {
  birthDate: ['birthDate'],
  emergencyContact: [
    'emergencyContactName',
    'emergencyContactPhoneNumber',
    'emergencyContactRelationship',
  ],
  gender: ['gender'],
  mailingAddress: ['addressCity', 'addressLine1', 'addressState', 'addressZip'],
}

/** Whether a member has told everything that the group asks for. */
export const UserHasCompletedPrivateInfo = (
  email: string,
  verifiedPhoneNumber: string,
  settings: NewMemberSettings,
  answers: MemberPrivateInfo,
) => {
  if (!email) return false
  if (settings.phoneNumber && !verifiedPhoneNumber && !answers.phoneNumber) return false
  const questions = Object.keys(neededFields) as Question[]
  return (
    questions
      .filter(question => settings[question])
      .every(question => neededFields[question].every(field => answers[field])) &&
    Object.keys(settings.customQuestions ?? {}).every(id => answers.customResponses?.[id])
  )
}
