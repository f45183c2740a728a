import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {EventProperties} from '@/model/analytics/eventProperties'
import {useConfirmAddress} from '@/model/auth/emailVerification/useConfirmAddress'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** Tells why a table won't come by mail, or asks for the code that lets it. */
export const useExportFailure = () => {
  const confirmAddress = useConfirmAddress()
  const dispatchSnackbar = useSnackbarDispatch()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  return async (error: unknown, message: string, ids: EventProperties) => {
    // It may have been announced already.
    dispatchSnackbar({type: 'clear'})
    if (await confirmAddress(error).catch(() => false)) return
    logger.logError(error, message, ids)
    showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
  }
}
