import {databasePath} from '@/model/data/database/databasePath'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import type {NewMemberSettings} from '@/model/groups/profile/communityProfileRecord'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useRecordForm} from '@/ui/forms/useRecordForm'

export const standardDetails = [
  'emergencyContact',
  'mailingAddress',
  'gender',
  'birthDate',
  'phoneNumber',
] as const
export type StandardDetail = (typeof standardDetails)[number]

/**
 * What new members are asked, by the place below the group's settings where each thing stands: two
 * leaders can change two questions at once. A question that is to go is null.
 */
type Asked = Record<string, boolean | string | null>

const questions = 'customQuestions/'

const toAsked = (settings: NewMemberSettings): Asked => ({
  ...Object.fromEntries(standardDetails.map(detail => [detail, settings[detail] ?? false])),
  ...Object.fromEntries(
    Object.entries(settings.customQuestions ?? {}).map(([id, text]) => [questions + id, text]),
  ),
})

/** A question that was emptied and left so keeps its text. */
const withoutEmptied = (changes: Partial<Asked>) =>
  Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== ''))

export const usePrivateMemberInfoForm = (communityId: string, onPublished: () => void) => {
  const profile = useCommunityProfile(communityId)
  const {changes, guard, hasChanges, isSaving, setValue, submit, values} = useRecordForm<Asked>({
    record: profile ? toAsked(profile.newMemberSettings ?? {}) : undefined,
    save: async (asked, _, asRead) => {
      const settings = databasePath`/communityProfiles/${communityId}/newMemberSettings`
      await writeIfUnchanged(settings, withoutEmptied(asked), asRead)
      onPublished()
    },
  })
  if (!values) return null

  const customQuestions = Object.entries(values).flatMap(([place, text]) =>
    place.startsWith(questions) && typeof text === 'string'
      ? [{id: place.slice(questions.length), text}]
      : [],
  )
  const isAsked = (detail: StandardDetail) => values[detail] === true
  return {
    customQuestions,
    guard: {
      ...guard,
      hasUnsavedChanges:
        guard.hasUnsavedChanges && (!hasChanges || Object.keys(withoutEmptied(changes)).length > 0),
    },
    isAsked,
    isSaving,
    publish: submit,
    removeQuestion: (id: string) => setValue(questions + id, null),
    /** The e-mail address is always asked for. */
    requestCount: 1 + standardDetails.filter(isAsked).length + customQuestions.length,
    setAsked: (detail: StandardDetail, isOn: boolean) => setValue(detail, isOn),
    setQuestion: (id: string, text: string) => setValue(questions + id, text),
  }
}
