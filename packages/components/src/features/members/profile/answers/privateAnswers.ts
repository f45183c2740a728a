import {GenderOptions, type MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import type {NewMemberSettings} from '@/model/groups/profile/communityProfileRecord'
import {isJapanese} from '@/translations/isJapanese'
import {t} from '@/translations/translate'
import {formatBirthday, formatJapaneseAddress} from '../../insights/insightTexts'

const join = (separator: string, ...parts: (string | undefined)[]) =>
  parts.filter(Boolean).join(separator)

/** The group's private questions in order, with the member's answers; '' for a missing one. */
export const listPrivateAnswers = (requestedFields: NewMemberSettings, info: MemberPrivateInfo) => {
  const {emergencyContactRelationship: relationship} = info
  const answers = [
    requestedFields.phoneNumber && [t('newMemberOnboardings:phoneNumber'), info.phoneNumber],
    requestedFields.birthDate && [
      t('newMemberOnboardings:birthday'),
      isJapanese() ? info.birthDate && formatBirthday(info.birthDate, 'ja') : info.birthDate,
    ],
    requestedFields.mailingAddress && [
      t('newMemberOnboardings:mailingAddress'),
      formatJapaneseAddress(info) ??
        join(
          '\n',
          info.addressLine1,
          info.addressLine2,
          join(', ', info.addressCity, info.addressState, info.addressZip),
        ),
    ],
    requestedFields.emergencyContact && [
      t('newMemberOnboardings:emergencyContact'),
      join(
        '\n',
        join(' ', info.emergencyContactName, relationship && `(${relationship})`),
        info.emergencyContactPhoneNumber,
      ),
    ],
    requestedFields.gender && [
      t('newMemberOnboardings:gender'),
      GenderOptions[info.gender ?? '']?.label,
    ],
    requestedFields.ghin && [t('members:ghin'), info.ghin],
    ...Object.entries(requestedFields.customQuestions ?? {}).map(([id, question]) => [
      String(question),
      info.customResponses?.[id],
    ]),
  ]
  return answers.flatMap(answer => (answer ? {label: answer[0] ?? '', value: answer[1] ?? ''} : []))
}
