import {type ReactNode, useEffect} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {createSetupIntent} from './createSetupIntent'
import {StripePaymentContextProvider, useStripePaymentContext} from './StripePaymentContext'

/** Everything inside can save a card: the next one at once, too. */
export const StripeSetupIntent = ({children}: {children: ReactNode}) => (
  <StripePaymentContextProvider>
    <SetupIntentKeeper />
    {children}
  </StripePaymentContextProvider>
)

/** Has a setup intent ready. Where that fails, saving the card asks again and tells. */
function SetupIntentKeeper() {
  const logger = useLoggingService()
  const [{setupIntentClientSecret}, updatePayment] = useStripePaymentContext()
  const isMissing = setupIntentClientSecret === ''
  useEffect(() => {
    if (!isMissing) return undefined
    let isWanted = true
    createSetupIntent(logger)
      .then(setupIntent => {
        if (isWanted) updatePayment(state => ({...state, ...setupIntent}))
      })
      .catch(error => logger.logError(error, 'failed to create setup intent'))
    return () => {
      isWanted = false
    }
  }, [isMissing, logger, updatePayment])
  return null
}
