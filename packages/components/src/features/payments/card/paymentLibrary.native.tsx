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
  retrievePaymentIntent,
  retrieveSetupIntent,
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
  isConnectionError,
  type PaymentError,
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

/** Tells Stripe's sheet that the app creates and confirms the intent itself. */
const confirmedElsewhere = 'COMPLETE_WITHOUT_CONFIRMING_INTENT'

/** Stripe's sheet doesn't open if Apple Pay is configured without a registered merchant id. */
const applePay = ServiceKeys.APPLE_PAY_MERCHANT_ID ? {merchantCountryCode: 'US'} : undefined

const getIntentOptions = (options: PaymentSheetOptions) => {
  if (options.kind === 'payment') return {applePay, paymentIntentClientSecret: options.clientSecret}
  if (options.kind === 'setup') return {applePay, setupIntentClientSecret: options.clientSecret}
  const {amount, currency, onChoice} = options
  const confirmHandler: PaymentSheet.IntentConfiguration['confirmHandler'] = async (
    paymentMethod,
    _,
    respond,
  ) => {
    try {
      await onChoice(toPaymentMethodRecord(paymentMethod))
      respond({clientSecret: confirmedElsewhere})
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error)
      respond({error: {code: 'Failed', localizedMessage: message, message}})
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

/** Stripe's Android sheet ignores `style: 'alwaysLight'`, so it gets the light colors for both themes. */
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

/**
 * On iOS, if the bank declines after its authentication page, the error has no code or type, like a connection
 * error. Adds them from the intent's last error.
 */
const addReason = async (
  error: PaymentError | undefined,
  readLastError: () => Promise<PaymentError | null | undefined>,
) => {
  if (Platform.OS !== 'ios' || error?.code !== PaymentErrorCode.FAILED) return {error}
  if (!isConnectionError(error)) return {error}
  const reason = await readLastError()
  if (!reason) return {error}
  const {code: stripeErrorCode, declineCode, type} = reason
  return {error: {...error, declineCode, stripeErrorCode, type}}
}

/**
 * On iOS, if the user closes the bank's page, the SDK reports a failed payment, whose message is for developers.
 * The code is unambiguous there: if the bank declines, the error has none.
 */
const isBankPageClosed = ({stripeErrorCode}: PaymentError) =>
  Platform.OS === 'ios' && stripeErrorCode === 'payment_intent_authentication_failure'

const finishedStates = ['Processing', 'RequiresCapture', 'Succeeded']

const readStatus = async (clientSecret: string) =>
  clientSecret.startsWith('seti_')
    ? (await retrieveSetupIntent(clientSecret)).setupIntent?.status
    : (await retrievePaymentIntent(clientSecret)).paymentIntent?.status

/** Part of Stripe's messages for developers if Android has closed the bank's page or the payment sheet. */
const missingResult = /PaymentSheetResult/

/**
 * If a link or a notification opens the app while the user is on the bank's page or in the payment sheet, Android
 * closes these. The SDK then reports an error without a reason, even if the bank has approved the payment. The
 * intent's status decides.
 */
const checkStatus = async (error: PaymentError | undefined, clientSecret: string) => {
  if (Platform.OS !== 'android' || error?.code !== PaymentErrorCode.FAILED) return {error}
  if (!isConnectionError(error)) return {error}
  const status = (clientSecret && (await readStatus(clientSecret))) ?? ''
  if (finishedStates.includes(status)) return {}
  const isClosed = status === 'RequiresAction' || missingResult.test(error.message)
  return {error: isClosed ? {...error, code: PaymentErrorCode.CANCELED} : error}
}

/** The secret of the intent that the prepared payment sheet is for. Empty if it only chooses a card. */
let sheetSecret = ''

const librarySdk: PaymentSdk = {
  confirmPayment: async (clientSecret, paymentMethodId) => {
    const result = await withSystemWindow(() =>
      confirmPayment(clientSecret, {
        paymentMethodData: {paymentMethodId},
        paymentMethodType: 'Card',
      }),
    )
    const {error} = await checkStatus(result.error, clientSecret)
    if (error && isBankPageClosed(error)) {
      return {error: {...error, code: PaymentErrorCode.CANCELED}}
    }
    return addReason(
      error,
      async () => (await retrievePaymentIntent(clientSecret)).paymentIntent?.lastPaymentError,
    )
  },
  confirmSetup: async (clientSecret, paymentMethodId) => {
    const result = await withSystemWindow(() =>
      confirmSetupIntent(
        clientSecret,
        paymentMethodId
          ? {paymentMethodData: {paymentMethodId}, paymentMethodType: 'Card'}
          : {paymentMethodType: 'Card'},
      ),
    )
    const {error} = await checkStatus(result.error, clientSecret)
    return addReason(
      error,
      async () => (await retrieveSetupIntent(clientSecret)).setupIntent?.lastSetupError,
    )
  },
  confirmSheetChoice: () => withSystemWindow(confirmPaymentSheetPayment),
  handleLink: handleURLCallback,
  handleNextAction: async (clientSecret, returnUrl) => {
    const {error} = await withSystemWindow(() => handleNextAction(clientSecret, returnUrl))
    return checkStatus(error, clientSecret)
  },
  preparePaymentSheet: options => {
    sheetSecret = options.kind === 'choice' ? '' : options.clientSecret
    return initPaymentSheet({
      ...getIntentOptions(options),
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
    })
  },
  presentPaymentSheet: async () => {
    const {didCancel, error} = await withSystemWindow(presentPaymentSheet)
    // If the user closes the sheet, the SDK may still return their saved card without an error.
    return didCancel
      ? {error: {code: PaymentErrorCode.CANCELED, message: 'The payment sheet was closed.'}}
      : checkStatus(error, sheetSecret)
  },
}

/** Stripe's SDK can't use a local back end. The app then uses `localPaymentSdk`, as in browsers. */
const isLocal = () => emulatedServicesAddress() !== undefined

export const paymentSdk = (): PaymentSdk => (isLocal() ? localPaymentSdk : librarySdk)

export const CardForm = () => (isLocal() ? <LocalCardForm /> : <PhoneCardForm />)

function PhoneCardForm() {
  // Memoized, because Stripe's form applies its style again for each new object.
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
