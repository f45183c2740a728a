import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useConfirmAddress} from '@/model/auth/emailVerification/useConfirmAddress'
import {selectActiveUserEmail} from '@/model/auth/settings/userSettingsSelectors'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

export const EmailNewsletterUiState = {BUSY: 1, IDLE: 0, SEND_ERROR: 3, SEND_SUCCESS: 2} as const
export type EmailNewsletterUiState =
  (typeof EmailNewsletterUiState)[keyof typeof EmailNewsletterUiState]

const previewCallable = 'community-sendWeeklyDigestEmailPreview'

/** Sends the leader a preview of the group's weekly email. */
export const usePreviewEmail = (communityId: string) => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const confirmAddress = useConfirmAddress()
  const email = useSelector(selectActiveUserEmail)
  const [state, setState] = useState<EmailNewsletterUiState>(EmailNewsletterUiState.IDLE)
  useEffect(() => void WarmUpFunction(previewCallable, logger), [logger])

  const send = async () => {
    if (!email) {
      showSnackbar({
        header: t('shared:error'),
        onPress: navigation.goToUserSettings_ChangeLoginScreen,
        text: t('shared:emailMissing'),
        variant: 'danger',
      })
      return
    }
    setState(EmailNewsletterUiState.BUSY)
    try {
      await FirebaseFunctions().httpsCallable(previewCallable)({communityId})
      setState(EmailNewsletterUiState.SEND_SUCCESS)
    } catch (error) {
      if (await confirmAddress(error).catch(() => false)) {
        setState(EmailNewsletterUiState.IDLE)
        return
      }
      logger.logError(error, 'failed to send digest email preview')
      setState(EmailNewsletterUiState.SEND_ERROR)
    }
  }
  return {email, reset: () => setState(EmailNewsletterUiState.IDLE), send, state}
}
