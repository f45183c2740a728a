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
 * Form values by their path below `newMemberSettings`, so that two leaders can change different questions at
 * the same time. Null marks a question to delete.
 */
type FormValues = Record<string, boolean | string | null>

const questionPrefix = 'customQuestions/'

const toFormValues = (settings: NewMemberSettings): FormValues => ({
  ...Object.fromEntries(standardDetails.map(detail => [detail, settings[detail] ?? false])),
  ...Object.fromEntries(
    Object.entries(settings.customQuestions ?? {}).map(([id, text]) => [questionPrefix + id, text]),
  ),
})

/** Drops cleared questions, which keep their stored text, and removed ones that aren't stored. */
const findStorableChanges = (changes: Partial<FormValues>, record: FormValues) =>
  Object.fromEntries(
    Object.entries(changes).filter(
      ([path, value]) => value !== '' && (value !== null || path in record),
    ),
  )

export const usePrivateMemberInfoForm = (communityId: string, onPublished: () => void) => {
  const profile = useCommunityProfile(communityId)
  const record = profile ? toFormValues(profile.newMemberSettings ?? {}) : undefined
  const {changes, guard, hasChanges, isSaving, setValue, submit, values} =
    useRecordForm<FormValues>({
      record,
      save: async (changed, _, baseValues) => {
        const settings = databasePath`/communityProfiles/${communityId}/newMemberSettings`
        await writeIfUnchanged(settings, findStorableChanges(changed, baseValues), baseValues)
        onPublished()
      },
    })
  if (!values || !record) return null

  const customQuestions = Object.entries(values).flatMap(([path, text]) =>
    path.startsWith(questionPrefix) && typeof text === 'string'
      ? [{id: path.slice(questionPrefix.length), text}]
      : [],
  )
  const isAsked = (detail: StandardDetail) => values[detail] === true
  return {
    customQuestions,
    guard: {
      ...guard,
      hasUnsavedChanges:
        guard.hasUnsavedChanges &&
        (!hasChanges || Object.keys(findStorableChanges(changes, record)).length > 0),
    },
    isAsked,
    isSaving,
    publish: submit,
    removeQuestion: (id: string) => setValue(questionPrefix + id, null),
    /** Includes the email address, which is always required. */
    requestCount: 1 + standardDetails.filter(isAsked).length + customQuestions.length,
    setAsked: (detail: StandardDetail, isOn: boolean) => setValue(detail, isOn),
    setQuestion: (id: string, text: string) => setValue(questionPrefix + id, text),
  }
}
