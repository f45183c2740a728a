import {useSelector} from 'react-redux'
import {useHandleExportError} from '@/features/auth/emailVerification/useHandleExportError'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserEmail} from '@/model/auth/settings/userSettingsSelectors'
import type {NamedCallable} from '@/model/data/calls/callableNames'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {isJapanese} from '@/translations/isJapanese'
import {useTranslation} from '@/translations/useTranslation'
import type {SnackbarOptions} from '@/ui/overlays/snackbar/snackbarOptions'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** Exports the active group's members and payments as CSV files, which are emailed to the user. */
export const useGroupExport = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const email = useSelector(selectActiveUserEmail)
  const handleExportError = useHandleExportError()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()

  const startedMessage: SnackbarOptions = {
    header: t('export:inProgress'),
    text: t('export:checkEmail', {email}),
  }

  const request = (name: NamedCallable) =>
    FirebaseFunctionsCallable({
      logger,
      name,
      payload: {communityId, locale: isJapanese() ? 'ja' : 'en'},
    })

  const withEmail = (startExport: () => Promise<void>) => () => {
    if (email) {
      void startExport()
      return
    }
    showSnackbar({
      header: t('shared:error'),
      onPress: () => navigation.goToUserSettings_ChangeLoginScreen(),
      text: t('shared:emailMissing'),
      variant: 'danger',
    })
  }

  const exportMembers = async () => {
    logger.logEvent(AnalyticsEvent.GroupAdmin_ExportMembers)
    try {
      await request('members-exportMemberData')
      showSnackbar(startedMessage)
    } catch (error) {
      await handleExportError(error, 'exporting member data', {communityId})
    }
  }

  // Exporting payments takes longer, so the message is shown before the request has finished.
  const exportPayments = async () => {
    logger.logEvent(AnalyticsEvent.GroupAdmin_ExportPayments)
    showSnackbar(startedMessage)
    try {
      await request('members-exportPaymentData')
      showSnackbar({text: t('export:finished')})
    } catch (error) {
      await handleExportError(error, 'exporting payment data', {communityId})
    }
  }

  return {exportMembers: withEmail(exportMembers), exportPayments: withEmail(exportPayments)}
}
