import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {selectStripeUserPaymentMethod} from '@/model/payments/stripeSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PaymentMethod} from '../PaymentMethod'
import {type PaymentError, PaymentErrorCode, type PaymentSheetOptions} from '../PaymentSdk'
import {LocalCardForm} from './LocalCardForm'
import {chooseCard, confirmWithCard} from './localPaymentSdk'
import {type CardMethod, createPaymentMethod, type Intent, readIntent} from './paymentService'
import {readTypedCard} from './typedCard'

type Result = {error?: PaymentError}
type LocalPaymentSheetProps = {finish: (result: Result) => void; options: PaymentSheetOptions}

const canceled: Result = {
  error: {code: PaymentErrorCode.CANCELED, message: 'The payment sheet was closed.'},
}

const toRecord = ({card, id, type}: CardMethod): PaymentMethodRecord => {
  const details = {
    expiresMonth: card.exp_month,
    expiresYear: card.exp_year,
    last4: card.last4,
  }
  return {
    card: {...details, brand: card.brand, country: card.country},
    cardBrand: card.brand,
    id,
    type,
    ...details,
  }
}

/** The intent of a payment, once it has loaded. */
const usePaymentIntent = (options: PaymentSheetOptions) => {
  const [intent, setIntent] = useState<Intent>()
  const secret = options.kind === 'payment' ? options.clientSecret : ''
  useEffect(() => {
    if (secret) readIntent(secret).then(setIntent, () => undefined)
  }, [secret])
  return intent
}

/** The payment sheet where Stripe's isn't available. Pays with the saved card or a new one. */
export function LocalPaymentSheet({finish, options}: LocalPaymentSheetProps) {
  const savedCard = useSelector(selectStripeUserPaymentMethod)
  const intent = usePaymentIntent(options)
  const [isNewCard, setIsNewCard] = useState(!savedCard)
  const [isBusy, setIsBusy] = useState(false)
  const [message, setMessage] = useState('')
  const {i18n, t} = useTranslation()
  const amount =
    intent?.amount && intent.currency
      ? CurrencyUtils.Format(intent.amount, i18n.language, intent.currency)
      : ''
  const payLabel = amount ? t('payments:payAmount', {amount}) : t('payments:pay')
  const label = options.kind === 'payment' ? payLabel : t('shared:continue')

  const submitCard = async (): Promise<Result> => {
    const card =
      isNewCard || !savedCard ? toRecord(await createPaymentMethod(readTypedCard())) : savedCard
    if (options.kind !== 'choice') return confirmWithCard(options.clientSecret, card.id ?? '')
    chooseCard(card)
    return {}
  }
  const submit = async () => {
    setIsBusy(true)
    setMessage('')
    const {error}: Result = await submitCard().catch((cause: Error) => ({
      error: {code: PaymentErrorCode.FAILED, message: cause.message},
    }))
    if (!error) return finish({})
    setIsBusy(false)
    setMessage(error.localizedMessage ?? error.message)
  }

  return (
    <ZorviContextualMenu
      accessibilityLabel={t('payments:payment')}
      dismissable={!isBusy}
      onDismiss={() => finish(canceled)}
      visible
    >
      <View style={styles.sheet}>
        {isNewCard || !savedCard ? (
          <>
            <LocalCardForm />
            {intent?.setup_future_usage && (
              <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
                {t('payments:chargedNextTime')}
              </ZorviTypography>
            )}
          </>
        ) : (
          <View style={styles.savedCard}>
            <PaymentMethod paymentMethod={savedCard} />
            <NewZorviButton
              disabled={isBusy}
              label={t('payments:useAnotherCard')}
              mode="text"
              onPress={() => {
                setIsNewCard(true)
                // The message is about the saved card.
                setMessage('')
              }}
              testID="payment-sheet-other-card"
            />
          </View>
        )}
        {message !== '' && (
          <ZorviTypography color={NewPalette.error.base}>{message}</ZorviTypography>
        )}
        <NewZorviButton
          busy={isBusy}
          color={NewPalette.fg}
          label={label}
          onPress={() => void submit()}
          size="medium"
          testID="payment-sheet-submit"
        />
      </View>
    </ZorviContextualMenu>
  )
}

const styles = StyleSheet.create({
  savedCard: {gap: 8},
  sheet: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
