import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useEffect, useState} from 'react'
import {Linking, ScrollView, StyleSheet, Text, View} from 'react-native'
import {Addresses} from '@/config/settings'
import {useAppStore} from '@/features/notifications/useAppStore'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {restartApp} from '@/model/device/restartApp'
import {AppReset} from '@/model/store/appActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {TestId} from '@/ui/testIds/TestId'
import {hideSplash} from '../start/splash'
import {updateService} from '../updates/updateService'

const restartDelay = 2000

/** Replaces the app after an error. Offers a reset, an update and a mail to support. */
export function ErrorFallbackScreen({error}: {error?: unknown}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {goToAppStore} = useAppStore()
  const {t} = useTranslation()
  const [hasNoMail, setHasNoMail] = useState(false)
  const [isResetting, setIsResetting] = useState(false)

  // If the app fails before its first screen, the splash screen is still visible.
  useEffect(hideSplash, [])

  // A newer update may contain the fix. The next start uses it. If the app always fails at start-up, it never
  // gets to its usual check for updates.
  useEffect(() => void updateService.download(() => undefined).catch(() => undefined), [])

  useEffect(() => {
    if (error) logger.logFatal(error)
  }, [error, logger])

  const reset = () => {
    setIsResetting(true)
    dispatch(AppReset())
    setTimeout(restartApp, restartDelay)
  }
  const writeToSupport = () => {
    const subject = encodeURIComponent(t('errorFallbacks:emailSubject'))
    const body = encodeURIComponent(t('errorFallbacks:emailBody'))
    const mail = `mailto:${Addresses.support}?subject=${subject}&body=${body}`
    // Without a mail app, shows the address.
    Linking.openURL(mail).catch(() => setHasNoMail(true))
  }
  const options = [
    {
      busy: isResetting,
      label: t('errorFallbacks:resetZorvi'),
      onPress: reset,
      testID: TestId.ErrorScreen_Reload,
    },
    {label: t('errorFallbacks:updateZorvi'), onPress: goToAppStore},
    {label: t('errorFallbacks:contactUs'), onPress: writeToSupport},
  ]

  return (
    <ScrollView contentContainerStyle={styles.content} style={styles.screen}>
      <CircleAlert color={NewPalette.primary.base} size={100} />
      <Spacer />
      <Text role="heading" style={TextStyles.h6}>
        {t('errorFallbacks:apologies')}
      </Text>
      <Spacer />
      <Text style={[TextStyles.body1, TextStyles.center, styles.text]}>
        {t('errorFallbacks:toFixIssueDescription')}
      </Text>
      <Spacer />
      <View style={styles.options}>
        {options.map(({busy, label, onPress, testID}, index) => (
          <NewZorviButton
            busy={busy}
            color={NewPalette.fg}
            key={label}
            label={`${index + 1}. ${label}`}
            onPress={onPress}
            size="large"
            testID={testID}
          />
        ))}
      </View>
      {hasNoMail && (
        <Text
          accessibilityLiveRegion="polite"
          selectable
          style={[TextStyles.body1, styles.address]}
        >
          {Addresses.support}
        </Text>
      )}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  address: {marginTop: StyleConstants.SPACING},
  content: {
    alignItems: 'center',
    flexGrow: 1,
    justifyContent: 'center',
    paddingVertical: StyleConstants.SPACING * 2,
  },
  options: {gap: StyleConstants.SPACING},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
  text: {marginHorizontal: StyleConstants.SPACING * 2},
})
