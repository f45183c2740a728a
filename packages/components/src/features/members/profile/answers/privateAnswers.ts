import {GenderOptions, type MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import type {NewMemberSettings} from '@/model/groups/profile/communityProfileRecord'
import {isJapanese} from '@/translations/isJapanese'
import {t} from '@/translations/translate'
import {formatBirthday, formatJapaneseAddress} from '../../insights/insightTexts'

const join = (separator: string, ...parts: (string | undefined)[]) =>
  parts.filter(Boolean).join(separator)

/** What a group asks in private, in order, with one member's answers; '' where there is none. */
export const listPrivateAnswers = (asked: NewMemberSettings, info: MemberPrivateInfo) => {
  const {emergencyContactRelationship: relationship} = info
  const answers = [
    asked.phoneNumber && [t('newMemberOnboardings:phoneNumber'), info.phoneNumber],
    asked.birthDate && [
      t('newMemberOnboardings:birthday'),
      isJapanese() ? info.birthDate && formatBirthday(info.birthDate, 'ja') : info.birthDate,
    ],
    asked.mailingAddress && [
      t('newMemberOnboardings:mailingAddress'),
      formatJapaneseAddress(info) ??
        join(
          '\n',
          info.addressLine1,
          info.addressLine2,
          join(', ', info.addressCity, info.addressState, info.addressZip),
        ),
    ],
    asked.emergencyContact && [
      t('newMemberOnboardings:emergencyContact'),
      join(
        '\n',
        join(' ', info.emergencyContactName, relationship && `(${relationship})`),
        info.emergencyContactPhoneNumber,
      ),
    ],
    asked.gender && [t('newMemberOnboardings:gender'), GenderOptions[info.gender ?? '']?.label],
    asked.ghin && [t('members:ghin'), info.ghin],
    ...Object.entries(asked.customQuestions ?? {}).map(([id, question]) => [
      String(question),
      info.customResponses?.[id],
    ]),
  ]
  return answers.flatMap(answer => (answer ? {label: answer[0] ?? '', value: answer[1] ?? ''} : []))
}
