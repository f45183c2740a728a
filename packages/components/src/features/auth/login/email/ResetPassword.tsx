import {useEffect, useState} from 'react'
import {StyleSheet} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {AuthFirebase} from '@/model/auth/AuthFirebase'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Link that emails a password reset. */
export function ResetPassword({email}: {email: string}) {
  const logger = useLoggingService()
  const {BUILD_VARIANT_STRING} = useZorviConfig()
  const {t} = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const [dialog, setDialog] = useState<{body: string; title: string} | null>(null)

  useEffect(() => {
    void WarmUpFunction('sendResetPasswordEmail', logger)
  }, [logger])

  const sendResetEmail = async () => {
    logger.logEvent(AnalyticsEvent.LOGIN_FORGOT_PASSWORD, {email})
    if (!email) {
      setDialog({body: t('login:noEmailBody'), title: t('login:noEmail')})
      return
    }
    setIsBusy(true)
    try {
      await AuthFirebase.SendPasswordResetEmail(email, BUILD_VARIANT_STRING, logger)
      setDialog({body: t('login:checkFromZorviSupport', {email}), title: t('login:resetPw')})
    } catch {
      setDialog({body: t('login:sendPwError', {email}), title: t('shared:genericErrorShort')})
    } finally {
      setIsBusy(false)
    }
  }

  return (
    <>
      <FadingPressable
        aria-busy={isBusy}
        onPress={sendResetEmail}
        role="button"
        style={styles.link}
      >
        <ZorviTypography color={NewPalette.secondary.base} variant="body2-medium">
          {t('login:forgotPw')}
        </ZorviTypography>
        {isBusy && <Spinner size="small" />}
      </FadingPressable>
      <ZorviDialog
        body={dialog?.body}
        closesWithScreen={false}
        onDismiss={() => setDialog(null)}
        title={dialog?.title ?? ''}
        visible={dialog !== null}
      />
    </>
  )
}

const styles = StyleSheet.create({
  link: {...ViewStyles.Row, ...lineTouchTarget, alignSelf: 'center', gap: 8},
})
