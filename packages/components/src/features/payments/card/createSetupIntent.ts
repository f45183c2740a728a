import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'

type SetupIntent = {
  /** opens the sheets that show the customer's cards, for a while */
  customerEphemeralKeySecret: string
  customerId: string
  setupIntentClientSecret: string
}

/** Asks for what saving a card, or showing the saved ones, takes. */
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
