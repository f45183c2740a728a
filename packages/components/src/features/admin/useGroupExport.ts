import {useSelector} from 'react-redux'
import {useExportFailure} from '@/features/auth/emailVerification/useExportFailure'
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

/** Tables of the active group's members and payments, which reach the caller by mail. */
export const useGroupExport = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const email = useSelector(selectActiveUserEmail)
  const fail = useExportFailure()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()

  const started: SnackbarOptions = {
    header: t('export:inProgress'),
    text: t('export:checkEmail', {email}),
  }

  const request = (name: NamedCallable) =>
    FirebaseFunctionsCallable({
      logger,
      name,
      payload: {communityId, locale: isJapanese() ? 'ja' : 'en'},
    })

  const withEmail = (begin: () => Promise<void>) => () => {
    if (email) {
      void begin()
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
      showSnackbar(started)
    } catch (error) {
      await fail(error, 'exporting member data', {communityId})
    }
  }

  // These take longer, so they are announced before they are done.
  const exportPayments = async () => {
    logger.logEvent(AnalyticsEvent.GroupAdmin_ExportPayments)
    showSnackbar(started)
    try {
      await request('members-exportPaymentData')
      showSnackbar({text: t('export:finished')})
    } catch (error) {
      await fail(error, 'exporting payment data', {communityId})
    }
  }

  return {exportMembers: withEmail(exportMembers), exportPayments: withEmail(exportPayments)}
}
