import {type ReactNode, useEffect} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {createSetupIntent} from './createSetupIntent'
import {StripePaymentContextProvider, useStripePaymentContext} from './StripePaymentContext'

/** Lets its children save cards. After each saved card, it creates a new setup intent. */
export const StripeSetupIntent = ({children}: {children: ReactNode}) => (
  <StripePaymentContextProvider>
    <SetupIntentLoader />
    {children}
  </StripePaymentContextProvider>
)

/** Creates a setup intent in advance. If that fails, saving a card retries and shows the error. */
function SetupIntentLoader() {
  const logger = useLoggingService()
  const [{setupIntentClientSecret}, updatePayment] = useStripePaymentContext()
  const isMissing = setupIntentClientSecret === ''
  useEffect(() => {
    if (!isMissing) return undefined
    let isCurrent = true
    createSetupIntent(logger)
      .then(setupIntent => {
        if (isCurrent) updatePayment(state => ({...state, ...setupIntent}))
      })
      .catch(error => logger.logError(error, 'failed to create setup intent'))
    return () => {
      isCurrent = false
    }
  }, [isMissing, logger, updatePayment])
  return null
}
