import {useEffect, useEffectEvent} from 'react'
import {Linking, StyleSheet, View} from 'react-native'
import {t} from '@/translations/translate'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type PaymentError, PaymentErrorCode} from '../PaymentSdk'
import {isIntentCompleted, readIntent} from './paymentService'

const pollInterval = 500

const canceledByUser = (): PaymentError => ({
  code: PaymentErrorCode.CANCELED,
  localizedMessage: t('payments:notCompleted'),
  message: 'The authentication was canceled.',
})
/** The intent was canceled elsewhere during the authentication, for example by a newer payment. */
const intentCanceled = (): PaymentError => ({
  ...canceledByUser(),
  code: PaymentErrorCode.FAILED,
  message: 'The payment was canceled.',
  stripeErrorCode: 'payment_intent_unexpected_state',
  type: 'invalid_request_error',
})
const failed = (): PaymentError => ({
  code: PaymentErrorCode.FAILED,
  localizedMessage: t('payments:authenticationFailed'),
  message: 'The authentication failed.',
  stripeErrorCode: 'payment_intent_authentication_failure',
})

type AuthenticationWindowProps = {
  clientSecret: string
  finish: (result: {error?: PaymentError}) => void
  /** the bank's authentication page */
  pageUrl: string
}

/** Opens the bank's page outside the app, and polls the intent until the authentication is done. */
export function AuthenticationWindow({clientSecret, finish, pageUrl}: AuthenticationWindowProps) {
  const checkIntent = useEffectEvent(async () => {
    try {
      const intent = await readIntent(clientSecret)
      if (intent.status === 'requires_action') return
      if (isIntentCompleted(intent)) finish({})
      else finish({error: intent.status === 'canceled' ? intentCanceled() : failed()})
    } catch {
      // The next poll may succeed.
    }
  })
  useEffect(() => {
    const timer = setInterval(() => void checkIntent(), pollInterval)
    return () => clearInterval(timer)
  }, [])

  return (
    <ZorviModal
      accessibilityLabel={t('payments:authentication')}
      dismissable={false}
      style={styles.window}
      visible
    >
      <View style={styles.content}>
        <ZorviTypography role="heading" variant="title2-semibold">
          {t('payments:authenticationTitle')}
        </ZorviTypography>
        <ZorviTypography>{t('payments:authenticationBody')}</ZorviTypography>
        <NewZorviButton
          label={t('payments:authenticationOpen')}
          onPress={() => void Linking.openURL(pageUrl)}
          size="medium"
          testID="payment-authenticate"
        />
        <NewZorviButton
          label={t('shared:cancel')}
          mode="text"
          onPress={() => finish({error: canceledByUser()})}
          size="medium"
          testID="payment-authenticate-cancel"
        />
      </View>
    </ZorviModal>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  window: {maxWidth: 360},
})
