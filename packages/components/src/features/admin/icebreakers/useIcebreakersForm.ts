import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {useRecordForm} from '../../../ui/forms/useRecordForm'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {IncrementCommunityInteraction} from '../../analytics/counters'
import {useLoggingService} from '../../analytics/LoggingContext'
import {UserSettingsFirebase} from '../../auth/UserSettingsFirebase'
import {databasePath} from '../../data/databasePath'
import {FirebaseDatabase} from '../../data/FirebaseDatabase'
import {writeWhileConnected} from '../../data/writeWhileConnected'
import {
  makeCommunityIcebreakerSpecSelector,
  selectAllIcebreakerSpecs,
} from '../../members/icebreakerSelectors'
import type {RootState} from '../../store/RootState'
import {useAppDispatch} from '../../store/useAppDispatch'
import {hasChangedPrompts, listRows, planPromptChanges, type Prompts} from './promptChanges'

const promptsOf = (communityId: string) =>
  FirebaseDatabase().ref(databasePath`/memberFieldSpecs/${communityId}`)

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
const makeKey = (communityId: string) => promptsOf(communityId).makeChildKey()

export const useIcebreakersForm = (communityId: string) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const stored = useStoredPrompts(communityId)
  const storedIds = Object.keys(stored ?? {})
  // A group that asks nothing yet is offered its first question.
  const [firstKey] = useState(() => makeKey(communityId))
  const record = stored && storedIds.length === 0 ? {[firstKey]: ''} : stored

  const form = useRecordForm<Prompts>({
    // Whoever asked for the save tells how it went.
    onRefused: error => {
      throw error
    },
    record,
    save: async changes => {
      logger.logEvent(AnalyticsEvent.SUBMIT_START)
      void dispatch(IncrementCommunityInteraction(communityId, 'ProfilePrompts_Save'))
      const {prompts, updates} = planPromptChanges(storedIds, changes)
      if (prompts.length > 0) {
        await writeWhileConnected(() => promptsOf(communityId).update(updates))
      }
      logger.logEvent(AnalyticsEvent.ICEBREAKERS_SAVED, {prompts})
    },
  })

  return {
    addRow: () => form.setValue(makeKey(communityId), ''),
    changePrompt: (fieldId: string, prompt: string) => form.setValue(fieldId, prompt),
    hasChanged: record && form.values ? hasChangedPrompts(record, form.values) : false,
    isStored: (fieldId: string) => storedIds.includes(fieldId),
    removeRow: (fieldId: string) => form.setValue(fieldId, null),
    rows: form.values && listRows(form.values),
    save: async () => {
      await form.submit()
      form.forgetChanges()
    },
  }
}

export type IcebreakersForm = ReturnType<typeof useIcebreakersForm>
