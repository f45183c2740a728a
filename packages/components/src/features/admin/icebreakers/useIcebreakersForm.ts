import {useEffect, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {GroupSettingsFirebase} from '@/model/admin/GroupSettingsFirebase'
import {selectIcebreakerResponseCounts} from '@/model/admin/groupSettingsSelectors'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementCommunityInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {writeIfUnchanged} from '@/model/data/database/writeIfUnchanged'
import {
  makeCommunityIcebreakerSpecSelector,
  selectAllIcebreakerSpecs,
} from '@/model/members/icebreakerSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {
  hasChangedPrompts,
  listRows,
  planPromptChanges,
  type Prompts,
  withoutAnswered,
} from './promptChanges'

const promptsOf = (communityId: string) => databasePath`/memberFieldSpecs/${communityId}`

/** The group's questions as they are stored; nothing while they are on their way. */
const useStoredPrompts = (communityId: string): Prompts | undefined => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    dispatch(UserSettingsFirebase.AttachListenerForMemberFieldSpecs(communityId))
  }, [communityId, dispatch])
  const [selectSpecs] = useState(makeCommunityIcebreakerSpecSelector)
  const specs = useSelector((state: RootState) => selectSpecs(state, communityId))
  const isKnown = communityId in useSelector(selectAllIcebreakerSpecs)
  return isKnown
    ? Object.fromEntries(specs.map(({fieldId = '', prompt = ''}) => [fieldId, prompt]))
    : undefined
}

/** Keys of new questions are made when their row appears: saved again, it stays one question. */
const makeKey = (communityId: string) =>
  FirebaseDatabase().ref(promptsOf(communityId)).makeChildKey()

export const useIcebreakersForm = (communityId: string) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const stored = useStoredPrompts(communityId)
  const storedIds = Object.keys(stored ?? {})
  // A group that asks nothing yet is offered its first question.
  const [firstKey] = useState(() => makeKey(communityId))
  const record = stored && storedIds.length === 0 ? {[firstKey]: ''} : stored

  const counts = useSelector((state: RootState) =>
    selectIcebreakerResponseCounts(state, communityId),
  )
  const refusal = useRef<unknown>(undefined)
  const form = useRecordForm<Prompts>({
    onSaveError: error => {
      refusal.current = error
      logger.logError(error, 'saving icebreakers', {communityId})
      // Somebody may have answered meanwhile, and so locked a question.
      void dispatch(GroupSettingsFirebase.LoadAllMemberFieldResponsesForCommunity(communityId))
    },
    record,
    save: async (changes, _, asRead) => {
      logger.logEvent(AnalyticsEvent.SUBMIT_START)
      void dispatch(IncrementCommunityInteraction(communityId, 'ProfilePrompts_Save'))
      const {prompts, updates} = planPromptChanges(storedIds, withoutAnswered(changes, counts))
      if (prompts.length > 0) {
        const texts = storedIds.map(fieldId => [`${fieldId}/prompt`, asRead[fieldId]])
        await writeIfUnchanged(promptsOf(communityId), updates, Object.fromEntries(texts))
      }
      logger.logEvent(AnalyticsEvent.ICEBREAKERS_SAVED, {prompts})
    },
  })

  const shown = record && {...record, ...withoutAnswered(form.changes, counts)}
  return {
    addRow: () => form.setValue(makeKey(communityId), ''),
    changePrompt: (fieldId: string, prompt: string) => form.setValue(fieldId, prompt),
    hasChanged: record && shown ? hasChangedPrompts(record, shown) : false,
    isStored: (fieldId: string) => storedIds.includes(fieldId),
    removeRow: (fieldId: string) => form.setValue(fieldId, null),
    rows: shown && listRows(shown),
    /** Fails as the save did. */
    save: async () => {
      if (!(await form.submit())) throw refusal.current
      form.resetChanges()
    },
  }
}

export type IcebreakersForm = ReturnType<typeof useIcebreakersForm>
