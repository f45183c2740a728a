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
import {toPrivateInfo, findChangedAnswers} from './privateInfoValues'
import type {PrivateInfoFormValues} from './PrivateInfoSchema'

type SaveOptions = {
  communityId: string
  /** The screen or flow that contains the form. */
  context: string
  /** Logged if saving fails. */
  errorMessage: string
  onSaved: () => unknown
}

/** Saves a member's private info, which only the group's leaders can read. */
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
    const stored = client.getQueryData<MemberPrivateInfo | null>(queryKey) ?? {}
    logger.logEvent(AnalyticsEvent.PrivateInfo_Submitted, {context})
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'members-savePrivateInfo',
        payload: {communityId, responses: findChangedAnswers(responses, stored)},
      })
      // Updates the cache, so that the group's tabs are shown at once.
      client.setQueryData(queryKey, toPrivateInfo(responses))
      await onSaved()
    } catch (error) {
      // Doesn't log the answers: only the group's leaders may read them.
      logger.logError(error, errorMessage, {communityId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
    setIsSaving(false)
  }
  return {isSaving, save}
}
