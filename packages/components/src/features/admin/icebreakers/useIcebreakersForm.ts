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
  getPromptUpdates,
  type Prompts,
  withoutAnsweredQuestions,
} from './promptChanges'

const getPromptsPath = (communityId: string) => databasePath`/memberFieldSpecs/${communityId}`

/** The group's stored questions; undefined while loading. */
const useStoredPrompts = (communityId: string): Prompts | undefined => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    dispatch(UserSettingsFirebase.AttachListenerForMemberFieldSpecs(communityId))
  }, [communityId, dispatch])
  const [selectSpecs] = useState(makeCommunityIcebreakerSpecSelector)
  const specs = useSelector((state: RootState) => selectSpecs(state, communityId))
  const isLoaded = communityId in useSelector(selectAllIcebreakerSpecs)
  return isLoaded
    ? Object.fromEntries(specs.map(({fieldId = '', prompt = ''}) => [fieldId, prompt]))
    : undefined
}

/** A new question gets its key when its row is added, so that saving twice doesn't store it twice. */
const makeKey = (communityId: string) =>
  FirebaseDatabase().ref(getPromptsPath(communityId)).makeChildKey()

export const useIcebreakersForm = (communityId: string) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const stored = useStoredPrompts(communityId)
  const storedIds = Object.keys(stored ?? {})
  // Shows an empty row if the group has no questions yet.
  const [firstKey] = useState(() => makeKey(communityId))
  const record = stored && storedIds.length === 0 ? {[firstKey]: ''} : stored

  const counts = useSelector((state: RootState) =>
    selectIcebreakerResponseCounts(state, communityId),
  )
  const saveError = useRef<unknown>(undefined)
  const form = useRecordForm<Prompts>({
    onSaveError: error => {
      saveError.current = error
      logger.logError(error, 'saving icebreakers', {communityId})
      // The error may mean that a question has been answered meanwhile and is locked.
      void dispatch(GroupSettingsFirebase.LoadAllMemberFieldResponsesForCommunity(communityId))
    },
    record,
    save: async (changes, _, baseValues) => {
      logger.logEvent(AnalyticsEvent.SUBMIT_START)
      void dispatch(IncrementCommunityInteraction(communityId, 'ProfilePrompts_Save'))
      const {prompts, updates} = getPromptUpdates(
        storedIds,
        withoutAnsweredQuestions(changes, counts),
      )
      if (prompts.length > 0) {
        const texts = storedIds.map(fieldId => [`${fieldId}/prompt`, baseValues[fieldId]])
        await writeIfUnchanged(getPromptsPath(communityId), updates, Object.fromEntries(texts))
      }
      logger.logEvent(AnalyticsEvent.ICEBREAKERS_SAVED, {prompts})
    },
  })

  const shown = record && {...record, ...withoutAnsweredQuestions(form.changes, counts)}
  return {
    addRow: () => form.setValue(makeKey(communityId), ''),
    changePrompt: (fieldId: string, prompt: string) => form.setValue(fieldId, prompt),
    hasChanged: record && shown ? hasChangedPrompts(record, shown) : false,
    isStored: (fieldId: string) => storedIds.includes(fieldId),
    removeRow: (fieldId: string) => form.setValue(fieldId, null),
    rows: shown && listRows(shown),
    /** Rejects with the error from saving. */
    save: async () => {
      if (!(await form.submit())) throw saveError.current
      form.resetChanges()
    },
  }
}

export type IcebreakersForm = ReturnType<typeof useIcebreakersForm>
