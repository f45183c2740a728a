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

/** An error that useStripeSdk hasn't shown to the user. */
class UnreportedError extends Error {}

/**
 * Runs a payment. After a success, the button stays busy until the back end removes the payment's record.
 * If the call fails, the user's payment history decides whether the payment succeeded: an unpaid amount can
 * also be canceled.
 */
const usePayment = ({id: paymentId = ''}: IncompletePaymentRecord, pay: () => Promise<boolean>) => {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const dispatchSnackbar = useSnackbarDispatch()
  const userId = useSelector(selectActiveUserId)
  const [, setState] = use(IncompletePaymentContext)
  const [isBusy, setIsBusy] = useState(false)

  const isPaid = async () => {
    if (!paymentId || !userId) return false
    return !!(await readLatest(databasePath`/stripe/userPayments/${userId}/${paymentId}`))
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
      if (!(await isPaid())) {
        logger.logError(error, 'failed to pay incomplete payment', {paymentId})
        logger.logEvent(AnalyticsEvent.INCOMPLETE_PAYMENT_PAY_ERROR, {paymentId})
        setState({uiState: 'hidden'})
        setIsBusy(false)
        if (error instanceof UnreportedError) {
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

const throwUnreported = (cause: unknown): never => {
  throw new UnreportedError(String(cause), {cause})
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
    }).catch(throwUnreported)
    return true
  }
  return <PayNowButton {...props} pay={pay} />
}

/** Gives each payment its own payment context. */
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

/** The user pays in a sheet, with any card. */
export function PayNowWithStripeButton(props: PayNowButtonProps) {
  const logger = useLoggingService()
  const {confirmPaymentWithPaymentSheet} = useStripeSdk()
  const pay = async () => {
    // The ephemeral key expires, so it is fetched when it is needed.
    const {customerEphemeralKeySecret} = await createSetupIntent(logger).catch(throwUnreported)
    return confirmPaymentWithPaymentSheet(customerEphemeralKeySecret)
  }
  return <PayNowButton {...props} pay={pay} />
}
