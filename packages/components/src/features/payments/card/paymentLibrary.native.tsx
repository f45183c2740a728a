import {
  CardForm as LibraryCardForm,
  confirmPayment,
  confirmPaymentSheetPayment,
  confirmSetupIntent,
  handleNextAction,
  handleURLCallback,
  initPaymentSheet,
  type PaymentMethod,
  PaymentSheet,
  presentPaymentSheet,
  StripeContainer,
  StripeProvider,
} from '@stripe/stripe-react-native'
import {useMemo} from 'react'
import {Platform} from 'react-native'
import {ServiceKeys} from '@/config/settings'
import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import {withSystemWindow} from '@/model/device/systemWindows'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {LightPalette, NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {LocalCardForm} from './local/LocalCardForm'
import {localPaymentSdk} from './local/localPaymentSdk'
import {LocalPaymentWindows} from './local/LocalPaymentWindows'
import {
  type PaymentLibraryProviderProps,
  PaymentErrorCode,
  type PaymentSdk,
  type PaymentSheetOptions,
} from './PaymentSdk'

export const toPaymentMethodRecord = ({
  Card,
  id,
  paymentMethodType,
}: PaymentMethod.Result): PaymentMethodRecord => {
  const details = {
    expiresMonth: Card?.expMonth ?? 0,
    expiresYear: Card?.expYear ?? 0,
    last4: Card?.last4 ?? '',
  }
  const brand = Card?.brand ?? ''
  return {
    card: {...details, brand, country: Card?.country ?? ''},
    cardBrand: brand,
    id: id ?? '',
    type: paymentMethodType?.toLowerCase() ?? '',
    ...details,
  }
}

/** Tells the sheet that the card is taken, and that the app itself makes and confirms the intent. */
const confirmedElsewhere = 'COMPLETE_WITHOUT_CONFIRMING_INTENT'

/** The sheet refuses to open for a merchant that Apple doesn't know. */
const applePay = ServiceKeys.APPLE_PAY_MERCHANT_ID ? {merchantCountryCode: 'US'} : undefined

const intentOf = (options: PaymentSheetOptions) => {
  if (options.kind === 'payment') return {applePay, paymentIntentClientSecret: options.clientSecret}
  if (options.kind === 'setup') return {applePay, setupIntentClientSecret: options.clientSecret}
  const {amount, currency, onChoice} = options
  const confirmHandler: PaymentSheet.IntentConfiguration['confirmHandler'] = async (
    paymentMethod,
    _,
    answer,
  ) => {
    try {
      await onChoice(toPaymentMethodRecord(paymentMethod))
      answer({clientSecret: confirmedElsewhere})
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error)
      answer({error: {code: 'Failed', localizedMessage: message, message}})
    }
  }
  return {
    customFlow: true,
    intentConfiguration: {
      confirmHandler,
      mode: {
        amount,
        captureMethod: PaymentSheet.CaptureMethod.Manual,
        currencyCode: currency,
        setupFutureUsage: 'OffSession' as const,
      },
    },
  }
}

/** Android's sheet has no style that is always light: there it takes the light colours for both. */
const lightColors = {
  background: LightPalette.bg,
  componentBackground: LightPalette.bg,
  componentBorder: LightPalette.grey[200],
  componentDivider: LightPalette.grey[200],
  componentText: LightPalette.fg,
  error: LightPalette.error.base,
  icon: LightPalette.grey[950],
  placeholderText: LightPalette.grey[500],
  primary: LightPalette.secondary.base,
  primaryText: LightPalette.fg,
  secondaryText: LightPalette.grey[950],
}

const librarySdk: PaymentSdk = {
  confirmPayment: (clientSecret, paymentMethodId) =>
    withSystemWindow(() =>
      confirmPayment(clientSecret, {
        paymentMethodData: {paymentMethodId},
        paymentMethodType: 'Card',
      }),
    ),
  confirmSetup: (clientSecret, paymentMethodId) =>
    withSystemWindow(() =>
      confirmSetupIntent(
        clientSecret,
        paymentMethodId
          ? {paymentMethodData: {paymentMethodId}, paymentMethodType: 'Card'}
          : {paymentMethodType: 'Card'},
      ),
    ),
  confirmSheetChoice: () => withSystemWindow(confirmPaymentSheetPayment),
  handleLink: handleURLCallback,
  handleNextAction: (clientSecret, returnUrl) =>
    withSystemWindow(() => handleNextAction(clientSecret, returnUrl)),
  preparePaymentSheet: options =>
    initPaymentSheet({
      ...intentOf(options),
      allowsDelayedPaymentMethods: true,
      appearance: {
        ...(Platform.OS === 'android' && {colors: lightColors}),
        primaryButton: {colors: {background: LightPalette.fg, text: LightPalette.bg}},
      },
      customerEphemeralKeySecret: options.customerEphemeralKeySecret,
      customerId: options.customerId,
      merchantDisplayName: 'Zorvi',
      returnURL: options.returnUrl,
      style: 'alwaysLight',
    }),
  presentPaymentSheet: async () => {
    const {didCancel, error} = await withSystemWindow(presentPaymentSheet)
    // Whoever has a card gets it back as their choice, also from a sheet that they have closed.
    return didCancel
      ? {error: {code: PaymentErrorCode.CANCELED, message: 'The payment sheet was closed.'}}
      : {error}
  },
}

/** The library can't be pointed at a local back end: there a phone pays like a browser. */
const isLocal = () => emulatedServicesAddress() !== undefined

export const paymentSdk = (): PaymentSdk => (isLocal() ? localPaymentSdk : librarySdk)

export const CardForm = () => (isLocal() ? <LocalCardForm /> : <PhoneCardForm />)

function PhoneCardForm() {
  // Built once: the form takes each new record for a change of its look.
  const cardStyle = useMemo(
    () => ({
      backgroundColor: NewPalette.bg,
      borderColor: NewPalette.grey[200],
      borderRadius: StyleConstants.ROUNDNESS,
      borderWidth: 1,
      cursorColor: NewPalette.primary.base,
      fontFamily: StyleConstants.FONT_FAMILY,
      fontSize: 16,
      placeholderColor: NewPalette.grey[500],
      textColor: NewPalette.fg,
      textErrorColor: NewPalette.error.base,
    }),
    [],
  )
  const style = useMemo(() => ({height: Platform.OS === 'android' ? 280 : 192}), [])
  return <LibraryCardForm cardStyle={cardStyle} style={style} />
}

export const PaymentLibraryProvider = ({children, ...settings}: PaymentLibraryProviderProps) =>
  isLocal() ? (
    <LocalPaymentWindows>{children}</LocalPaymentWindows>
  ) : (
    <StripeProvider {...settings}>
      <StripeContainer keyboardShouldPersistTaps={false}>
        <>{children}</>
      </StripeContainer>
    </StripeProvider>
  )
