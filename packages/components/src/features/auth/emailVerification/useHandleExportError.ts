import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {EventProperties} from '@/model/analytics/eventProperties'
import {useConfirmAddress} from '@/model/auth/emailVerification/useConfirmAddress'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/**
 * Handles a failed CSV export: asks the user to verify their email address if that is the cause, or shows an
 * error.
 */
export const useHandleExportError = () => {
  const confirmAddress = useConfirmAddress()
  const dispatchSnackbar = useSnackbarDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  return async (error: unknown, message: string, ids: EventProperties) => {
    // Closes the message that says the export has started.
    dispatchSnackbar({type: 'clear'})
    if (await confirmAddress(error).catch(() => false)) return
    logger.logError(error, message, ids)
    showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
  }
}
