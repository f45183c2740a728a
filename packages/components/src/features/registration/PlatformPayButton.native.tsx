import {
  PlatformPay,
  PlatformPayButton as LibraryButton,
  usePlatformPay,
} from '@stripe/stripe-react-native'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useEffect, useRef, useState} from 'react'
import {Platform, StyleSheet} from 'react-native'
import {ServiceKeys} from '@/config/settings'
import {toPaymentMethodRecord} from '@/features/payments/card/paymentLibrary.native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {withSystemWindow} from '@/model/device/systemWindows'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import type {PlatformPayButtonProps} from '@/model/registration/platformPay'
import {useTranslation} from '@/translations/useTranslation'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** In ms: Apple's sheet first confirms the payment. Stripe's SDK reports the card before that. */
const sheetClosingTime = 3000

/** In ms: Apple's sheet covers the button by then. iOS reports nothing if it doesn't open the sheet. */
const sheetOpeningTime = 5000

/** Lets the user choose a card with Apple Pay. Renders nothing on Android. */
export function PlatformPayButton({amount, currency, handlePaymentMethod}: PlatformPayButtonProps) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {createPlatformPayPaymentMethod, isPlatformPaySupported} = usePlatformPay()
  const {t} = useTranslation()
  const [isSupported, setIsSupported] = useState(false)
  useEffect(() => {
    if (Platform.OS !== 'ios' || !ServiceKeys.APPLE_PAY_MERCHANT_ID) return
    isPlatformPaySupported().then(setIsSupported, () => undefined)
  }, [isPlatformPaySupported])

  /** Stripe's SDK only closes the last sheet that it opened: after two quick presses, one would stay. */
  const openedAt = useRef(0)

  const choose = async () => {
    logger.logEvent(AnalyticsEvent.PlatformPayButton_Start)
    const price = CurrencyUtils.ConvertToBasicUnit(amount, currency)
    const {error, paymentMethod} = await withSystemWindow(
      () =>
        createPlatformPayPaymentMethod({
          applePay: {
            cartItems: [
              {
                amount: String(price),
                isPending: true,
                label: 'Zorvi',
                paymentType: PlatformPay.PaymentType.Immediate,
              },
            ],
            currencyCode: currency,
            merchantCountryCode: 'US',
          },
        }),
      sheetClosingTime,
    )
    if (error?.code === 'Canceled') {
      logger.logEvent(AnalyticsEvent.PlatformPayButton_Canceled)
      return
    }
    if (!paymentMethod) {
      showSnackbar({
        Icon: CircleAlert,
        header: t('shared:genericErrorShort'),
        text: t('payments:paymentMethodError'),
        variant: 'danger',
      })
      return
    }
    await handlePaymentMethod({paymentMethod: toPaymentMethodRecord(paymentMethod)})
    logger.logEvent(AnalyticsEvent.PlatformPayButton_Success)
  }
  const handlePress = () => {
    if (Date.now() - openedAt.current < sheetOpeningTime) return
    openedAt.current = Date.now()
    void choose().finally(() => {
      openedAt.current = 0
    })
  }
  if (!isSupported) return null
  return (
    <LibraryButton
      appearance={PlatformPay.ButtonStyle.Black}
      borderRadius={StyleConstants.ROUNDNESS}
      onPress={handlePress}
      style={styles.button}
      type={PlatformPay.ButtonType.Continue}
    />
  )
}

const styles = StyleSheet.create({button: {height: 48, width: '100%'}})
