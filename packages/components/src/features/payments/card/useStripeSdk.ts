import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useMemo} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {selectStripeUser} from '@/model/payments/stripeSelectors'
import {useTranslation} from '@/translations/useTranslation'
import type {SnackbarOptions} from '@/ui/overlays/snackbar/snackbarOptions'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {paymentSdk} from './paymentLibrary'
import {describePaymentError, type PaymentError, PaymentErrorCode} from './PaymentSdk'
import {useStripePaymentContext} from './StripePaymentContext'

type OnError = (error: PaymentError) => void

type PaymentFlow = {
  /** in the smallest unit of the currency */
  amount: number
  currencyCode: string
  /** Creates an intent for the chosen card, and stores its secret in the payment context. */
  handlePaymentMethod: (choice: {paymentMethod: PaymentMethodRecord}) => Promise<void>
}

/**
 * Payment operations for the nearest payment context. The returned object is memoized until its inputs
 * change.
 */
export const useStripeSdk = () => {
  const [payment, updatePayment] = useStripePaymentContext()
  const {customerEphemeralKeySecret, paymentIntentClientSecret} = payment
  const {paymentMethodId, setupIntentClientSecret} = payment
  const {DEEP_LINK_SCHEME, E2E_TEST_MODE} = useZorviConfig()
  const customer = useSelector(selectStripeUser)
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()

  return useMemo(() => {
    /** At the top, because the retry button is at the bottom. */
    const showError = (
      failure: Pick<SnackbarOptions, 'autoDismissTimeoutMs' | 'header' | 'testID' | 'text'>,
    ) => showSnackbar({...failure, Icon: CircleAlert, position: 'top', variant: 'danger'})

    const savedCard = customer?.paymentMethod
    const sheetOptions = {
      customerEphemeralKeySecret,
      customerId: customer?.customerId ?? '',
      returnUrl: `${DEEP_LINK_SCHEME}://stripe-redirect`,
    }

    const fail = (error: PaymentError): never => {
      logger.logEvent(AnalyticsEvent.PaymentSheet_Error, {...error})
      showError({
        autoDismissTimeoutMs: null,
        header: t('payments:failed'),
        testID: TestId.Paywall_ErrorToast,
        text:
          error.code === PaymentErrorCode.FAILED
            ? describePaymentError(error)
            : t('payments:paymentMethodError'),
      })
      throw new Error('failed to complete payment')
    }

    const pay = async (cardId: string, onDeclined?: OnError) => {
      const {error} = await paymentSdk().confirmPayment(paymentIntentClientSecret, cardId)
      if (!error) return true
      if (onDeclined && error.code === PaymentErrorCode.CANCELED) return false
      onDeclined?.(error)
      return fail(error)
    }

    /** Resolves to whether the user completed the sheet. */
    const presentSheet = async (onError: (error: PaymentError) => void) => {
      const {error} = await paymentSdk().presentPaymentSheet()
      if (!error) return true
      if (error.code === PaymentErrorCode.CANCELED) {
        logger.logEvent(AnalyticsEvent.PaymentSheet_Cancel)
      } else onError(error)
      return false
    }

    return {
      /**
       * Charges the chosen card. Shows an error and throws if the card is declined or the user cancels the
       * authentication. With `onDeclined`, canceling returns false instead.
       */
      confirmPayment: (onDeclined?: OnError) => pay(paymentMethodId, onDeclined),

      /** Lets the user choose a card in the sheet that `initPaymentFlow` prepared. */
      confirmPaymentMethod: async () => {
        logger.logEvent(AnalyticsEvent.PaymentSheet_Start)
        if (!(await presentSheet(() => undefined))) return false
        const {error} = await paymentSdk().confirmSheetChoice()
        if (error) return false
        logger.logEvent(AnalyticsEvent.PaymentSheet_Success)
        return true
      },

      /**
       * Opens a payment sheet. Returns false if the user closes it, and throws if the payment fails. The
       * ephemeral key expires: `newerKey` replaces the one in the context.
       */
      confirmPaymentWithPaymentSheet: async (newerKey = customerEphemeralKeySecret) => {
        logger.logEvent(AnalyticsEvent.PaymentSheet_Start)
        if (E2E_TEST_MODE) return pay(savedCard?.id ?? '')
        const {error} = await paymentSdk().preparePaymentSheet({
          ...sheetOptions,
          customerEphemeralKeySecret: newerKey,
          clientSecret: paymentIntentClientSecret || setupIntentClientSecret,
          kind: paymentIntentClientSecret ? 'payment' : 'setup',
        })
        if (error) return fail(error)
        if (!(await presentSheet(fail))) return false
        logger.logEvent(AnalyticsEvent.PaymentSheet_Success)
        return true
      },

      /**
       * Saves the chosen card, or the one entered in the card form. Returns false if that fails or the user
       * cancels. Failures show an error and call `onDeclined`.
       */
      confirmSetup: async (clientSecret = setupIntentClientSecret, onDeclined?: OnError) => {
        const {error} = await paymentSdk().confirmSetup(clientSecret, paymentMethodId)
        if (!error) return true
        if (error.code !== PaymentErrorCode.CANCELED) {
          onDeclined?.(error)
          const {code, declineCode, message, stripeErrorCode, type} = error
          showError({
            header: t('shared:genericErrorShort'),
            text: describePaymentError(error) || t('shared:tryAgainOrContact'),
          })
          logger.logError(new Error('confirmSetup error'), message, {
            code,
            declineCode,
            stripeErrorCode,
            type,
          })
        }
        return false
      },

      /** Completes an action that the card's bank requires, such as authentication. */
      handleNextAction: async (clientSecret: string, returnUrl = sheetOptions.returnUrl) => {
        try {
          const {error} = await paymentSdk().handleNextAction(clientSecret, returnUrl)
          if (!error) return true
          logger.logError(
            new Error('handleNextAction failed'),
            'could not complete Stripe next action',
            {...error},
          )
          showError({
            header: t('shared:genericErrorShort'),
            // On iOS, if the user closes the bank's page, Stripe's message is for developers.
            text:
              (error.code === PaymentErrorCode.FAILED && describePaymentError(error)) ||
              t('payments:paymentMethodError'),
          })
        } catch (error) {
          logger.logError(error, 'handleNextAction unknown error')
        }
        return false
      },

      /** Prepares a sheet for choosing a card. The payment is made later. */
      initPaymentFlow: async ({amount, currencyCode, handlePaymentMethod}: PaymentFlow) => {
        if (E2E_TEST_MODE) {
          await handlePaymentMethod({paymentMethod: savedCard ?? {}})
          return
        }
        const {error} = await paymentSdk().preparePaymentSheet({
          ...sheetOptions,
          amount,
          currency: currencyCode,
          kind: 'choice',
          onChoice: async paymentMethod => {
            try {
              await handlePaymentMethod({paymentMethod})
            } catch (cause) {
              updatePayment(state => ({
                ...state,
                paymentIntentClientSecret: '',
                setupIntentClientSecret: '',
              }))
              logger.logError(
                cause,
                'initPaymentFlow:handleConfirm failed when user selected payment method',
              )
              throw cause
            }
          },
        })
        if (error) fail(error)
      },
    }
  }, [
    DEEP_LINK_SCHEME,
    E2E_TEST_MODE,
    customer,
    customerEphemeralKeySecret,
    logger,
    paymentIntentClientSecret,
    paymentMethodId,
    setupIntentClientSecret,
    showSnackbar,
    t,
    updatePayment,
  ])
}
