import CircleCheck from 'lucide-react-native/icons/circle-check'
import TriangleAlert from 'lucide-react-native/icons/triangle-alert'
import {type ReactNode, use, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {readLatest} from '@/model/data/calls/lostResponses'
import {databasePath} from '@/model/data/database/databasePath'
import type {IncompletePaymentRecord} from '@/model/payments/paymentRecords'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {createSetupIntent} from '../card/createSetupIntent'
import {StripePaymentContextProvider} from '../card/StripePaymentContext'
import {useStripeSdk} from '../card/useStripeSdk'
import {IncompletePaymentContext} from './IncompletePaymentContext'

type PayNowButtonProps = {payment: IncompletePaymentRecord; testID?: string}

/** Tells a failure that the payment layer hasn't told. */
class UntoldError extends Error {}

/**
 * Runs a payment once: busy until it is answered, and after a success until the back end takes the
 * row away. The row has the last word, too, where a payment seems to have failed.
 */
const usePayment = ({id: paymentId = ''}: IncompletePaymentRecord, pay: () => Promise<boolean>) => {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const dispatchSnackbar = useSnackbarDispatch()
  const userId = useSelector(selectActiveUserId)
  const [, setState] = use(IncompletePaymentContext)
  const [isBusy, setIsBusy] = useState(false)

  const isSettled = async () => {
    if (!paymentId || !userId) return false
    const path = databasePath`/stripe/incompletePayments/${userId}/${paymentId}`
    return (await readLatest(path)) === null
  }
  const run = async () => {
    setIsBusy(true)
    dispatchSnackbar({type: 'clear'})
    logger.logEvent(AnalyticsEvent.INCOMPLETE_PAYMENT_PAY_CONFIRM, {paymentId})
    try {
      if (!(await pay())) {
        setIsBusy(false)
        return
      }
    } catch (error) {
      if (!(await isSettled())) {
        logger.logError(error, 'failed to pay incomplete payment', {paymentId})
        logger.logEvent(AnalyticsEvent.INCOMPLETE_PAYMENT_PAY_ERROR, {paymentId})
        setState({uiState: 'hidden'})
        setIsBusy(false)
        if (error instanceof UntoldError) {
          dispatchSnackbar({
            payload: {
              Icon: TriangleAlert,
              header: t('payments:failed'),
              text: t('shared:contactToSupport'),
              variant: 'dark',
            },
            type: 'show',
          })
        }
        return
      }
      dispatchSnackbar({type: 'clear'})
    }
    logger.logEvent(AnalyticsEvent.INCOMPLETE_PAYMENT_PAY_SUCCESS, {paymentId})
    setState({uiState: 'paymentSuccess'})
  }
  return {isBusy, run}
}

function PayNowButton({pay, payment, testID}: PayNowButtonProps & {pay: () => Promise<boolean>}) {
  const {t} = useTranslation()
  const {isBusy, run} = usePayment(payment, pay)
  return (
    <NewZorviButton
      IconLeft={CircleCheck}
      busy={isBusy}
      label={t('payments:pay')}
      onPress={() => void run()}
      size="medium"
      testID={testID}
    />
  )
}

const asUntold = (cause: unknown): never => {
  throw new UntoldError(String(cause), {cause})
}

/** The back end charges the saved card. */
export function PayNowWithServerButton(props: PayNowButtonProps) {
  const logger = useLoggingService()
  const pay = async () => {
    const paymentId = props.payment.id ?? ''
    await FirebaseFunctionsCallable({
      logger,
      name: 'stripe-processIncompletePayment',
      payload: {paymentId},
    }).catch(asUntold)
    return true
  }
  return <PayNowButton {...props} pay={pay} />
}

/** One payment's own secrets, apart from those of the others. */
export const IncompletePaymentIntent = ({
  children,
  incompletePayment: {paymentIntentClientSecret = ''},
}: {
  children: ReactNode
  incompletePayment: IncompletePaymentRecord
}) => (
  <StripePaymentContextProvider
    initialState={{paymentIntentClientSecret}}
    key={paymentIntentClientSecret}
  >
    {children}
  </StripePaymentContextProvider>
)

/** The person pays in a sheet, with any card. */
export function PayNowWithStripeButton(props: PayNowButtonProps) {
  const logger = useLoggingService()
  const {confirmPaymentWithPaymentSheet} = useStripeSdk()
  const pay = async () => {
    // The key to the customer's cards ages, so it is asked for when it is needed.
    const {customerEphemeralKeySecret} = await createSetupIntent(logger).catch(asUntold)
    return confirmPaymentWithPaymentSheet(customerEphemeralKeySecret)
  }
  return <PayNowButton {...props} pay={pay} />
}
