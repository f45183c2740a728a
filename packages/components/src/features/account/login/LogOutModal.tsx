import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UserInitiatedSignOutAction} from '@/model/auth/authActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {TestId} from '@/ui/testIds/TestId'

/** Asks before signing out. The app then replaces all screens. */
export function LogOutModal({onDismiss, visible}: {onDismiss: () => void; visible: boolean}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const signOut = () => {
    logger.logEvent(AnalyticsEvent.ACCOUNT_SIGN_OUT)
    dispatch(UserInitiatedSignOutAction())
  }
  return (
    <ZorviDialog
      actions={[
        {label: t('shared:cancel')},
        {
          backgroundColor: NewPalette.error.base,
          color: NewPalette.bg,
          label: t('userSettings:logOutConfirm'),
          onPress: signOut,
          testID: TestId.MyAccount_LogOut_Confirm,
        },
      ]}
      body={t('userSettings:logOutMessage')}
      onDismiss={onDismiss}
      title={t('userSettings:logOut')}
      visible={visible}
    />
  )
}
