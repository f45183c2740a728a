import {useEffect, useEffectEvent} from 'react'
import {Linking, StyleSheet, View} from 'react-native'
import {t} from '@/translations/translate'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type PaymentError, PaymentErrorCode} from '../PaymentSdk'
import {isIntentCompleted, readIntent} from './paymentService'

const pause = 500

const canceled = (): PaymentError => ({
  code: PaymentErrorCode.CANCELED,
  localizedMessage: t('payments:notCompleted'),
  message: 'The authentication was canceled.',
})
/** Something else took the payment's place while the bank was asked: nobody gave it up here. */
const ended = (): PaymentError => ({
  ...canceled(),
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
  finish: (answer: {error?: PaymentError}) => void
  /** where the bank asks its question */
  pageUrl: string
}

/** Leads to the bank's page, which opens beside the app, and waits until it has its answer. */
export function AuthenticationWindow({clientSecret, finish, pageUrl}: AuthenticationWindowProps) {
  const look = useEffectEvent(async () => {
    try {
      const intent = await readIntent(clientSecret)
      if (intent.status === 'requires_action') return
      if (isIntentCompleted(intent)) finish({})
      else finish({error: intent.status === 'canceled' ? ended() : failed()})
    } catch {
      // The next look may get through.
    }
  })
  useEffect(() => {
    const timer = setInterval(() => void look(), pause)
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
          onPress={() => finish({error: canceled()})}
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
