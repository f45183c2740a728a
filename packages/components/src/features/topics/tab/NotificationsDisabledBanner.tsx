/*
 * Shows a banner with an enable button while conversation notifications can't reach the user. Two
 * independent switches matter: the permission held by the system or browser, and the user's own
 * setting in the store. The permission is read on mount, on each return to the app and after a
 * request, and the button acts on whichever switch is off.
 */
import BellOff from 'lucide-react-native/icons/bell-off'
import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {onReturnToApp} from '@/model/device/onReturnToApp'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {chatsNewMessageNotificationsEnabledSelector} from '@/model/notifications/notificationSelectors'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Whether the app may show notifications; true until the check has finished. */
const useNotificationPermission = () => {
  // Starting with true keeps the banner from flashing for users whose permission turns out to be
  // granted.
  const [isGranted, setIsGranted] = useState(true)
  // Returns the promise so that `enable` can wait until the new state has been set.
  const check = () => NotificationsService.hasPermissions().then(setIsGranted)
  // What `onReturnToApp` returns serves as the effect's cleanup. The empty dependency list is
  // enough because `check` uses nothing from a render except the stable state setter.
  useEffect(() => {
    void check()
    // The user may have changed the permission in the system settings.
    return onReturnToApp(() => void check())
  }, [])
  return {check, isGranted}
}

/** Shown while notifications about conversations are off, with a button to turn them on. */
export function NotificationsDisabledBanner() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {E2E_TEST_MODE} = useZorviConfig()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const isSwitchedOn = useSelector(chatsNewMessageNotificationsEnabledSelector)
  const {check, isGranted} = useNotificationPermission()
  // One switch being off is enough to show the banner: setting on but permission missing gives
  // true && false, so it renders. This return must stay below the hooks, whose order may not
  // change between renders.
  if (E2E_TEST_MODE || (isSwitchedOn && isGranted)) return null

  const enable = async () => {
    logger.logEvent(AnalyticsEvent.BANNER_NOTIFICATIONS_ENABLE_PRESSED)
    // The permission is granted, so the user's own setting is off.
    if (isGranted) return navigation.goToDeepLink(ZorviLinks.MyAccount_Notifications())
    // Reached only when the permission is missing. A refusal is explained in a snackbar and
    // doesn't end the function.
    if (!(await dispatch(NotificationsService.requestPermissionsWithoutPrompt()))) {
      showSnackbar({Icon: BellOff, text: t('notifications:blockedByBrowser')})
    }
    // Runs after success and refusal alike. If the permission is now granted and the setting is
    // on, the banner disappears; if the setting is off, it stays, and the next press leads to the
    // notification settings.
    await check()
  }
  return (
    <View style={styles.banner}>
      <BellOff color={NewPalette.grey[950]} size={20} />
      <ZorviTypography style={styles.text} variant="body2-regular">
        {t('topics:notificationsDisabled')}
      </ZorviTypography>
      <FadingPressable hitSlop={touchArea} onPress={() => void enable()} role="button">
        <ZorviTypography style={styles.link} variant="body2-semibold">
          {t('shared:enable')}
        </ZorviTypography>
      </FadingPressable>
    </View>
  )
}

/**
 * Extends the pressable area beyond the small text, by 40 in height and 20 in width, without
 * changing the layout.
 */
const touchArea = {bottom: 20, left: 10, right: 10, top: 20}

const styles = StyleSheet.create({
  banner: {
    ...ViewStyles.Row,
    borderBottomWidth: 1,
    borderColor: NewPalette.grey[200],
    borderTopWidth: 1,
    gap: 10,
    minHeight: 56,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: 8,
  },
  link: {textDecorationLine: 'underline'},
  text: {flex: 1},
})
