import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'

type SetupIntent = {
  /** gives the payment sheet temporary access to the customer's cards */
  customerEphemeralKeySecret: string
  customerId: string
  setupIntentClientSecret: string
}

/** Creates a setup intent for saving a card, and a key for showing the saved ones. */
export const createSetupIntent = async (logger: LoggingService): Promise<SetupIntent> => {
  const {data} = await FirebaseFunctionsCallable<Partial<SetupIntent> | null>({
    logger,
    name: 'stripe-createSetupIntent',
    payload: {},
  })
  const {
    customerEphemeralKeySecret = '',
    customerId = '',
    setupIntentClientSecret = '',
  } = data ?? {}
  return {customerEphemeralKeySecret, customerId, setupIntentClientSecret}
}
