import {useQueryClient} from '@tanstack/react-query'
import {useState} from 'react'
import {useSelector} from 'react-redux'
import type {MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import {PrivateInfoQueryKey} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {answersOf, findNewAnswers} from './privateInfoForm'
import type {PrivateInfoFormValues} from './PrivateInfoSchema'

type SaveOptions = {
  communityId: string
  /** The screen or flow that asked. */
  context: string
  /** Names a failure in the logs. */
  errorMessage: string
  onSaved: () => unknown
}

/** Sends what a member told the group's leaders, then leads on. */
export const useSavePrivateInfo = ({communityId, context, errorMessage, onSaved}: SaveOptions) => {
  const client = useQueryClient()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const userId = useSelector(selectActiveUserId)
  const [isSaving, setIsSaving] = useState(false)

  const save = async (responses: PrivateInfoFormValues) => {
    setIsSaving(true)
    const queryKey = PrivateInfoQueryKey(communityId, userId)
    const known = client.getQueryData<MemberPrivateInfo | null>(queryKey) ?? {}
    logger.logEvent(AnalyticsEvent.PrivateInfo_Submitted, {context})
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'members-savePrivateInfo',
        payload: {communityId, responses: findNewAnswers(responses, known)},
      })
      // The group's gate opens at once, and doesn't close behind whoever answered elsewhere.
      client.setQueryData(queryKey, answersOf(responses))
      await onSaved()
    } catch (error) {
      // The answers are for the group's leaders alone.
      logger.logError(error, errorMessage, {communityId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
    setIsSaving(false)
  }
  return {isSaving, save}
}
