import type {MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import type {NewMemberSettings} from '@/model/groups/profile/communityProfileRecord'

type Question = Exclude<keyof NewMemberSettings, 'customQuestions' | 'ghin' | 'phoneNumber'>

const requiredFields: Record<Question, readonly (keyof MemberPrivateInfo)[]> = {
  birthDate: ['birthDate'],
  emergencyContact: [
    'emergencyContactName',
    'emergencyContactPhoneNumber',
    'emergencyContactRelationship',
  ],
  gender: ['gender'],
  mailingAddress: ['addressCity', 'addressLine1', 'addressState', 'addressZip'],
}

/** Whether a member has answered everything that the group requires. */
export const UserHasCompletedPrivateInfo = (
  email: string,
  verifiedPhoneNumber: string,
  settings: NewMemberSettings,
  answers: MemberPrivateInfo,
) => {
  if (!email) return false
  if (settings.phoneNumber && !verifiedPhoneNumber && !answers.phoneNumber) return false
  const questions = Object.keys(requiredFields) as Question[]
  return (
    questions
      .filter(question => settings[question])
      .every(question => requiredFields[question].every(field => answers[field])) &&
    Object.keys(settings.customQuestions ?? {}).every(id => answers.customResponses?.[id])
  )
}
