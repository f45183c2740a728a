import {createContext, type ReactNode, useContext, useState} from 'react'

export type EventPriceBreakdown = {
  /** the service fee */
  applicationFeeInCents: number
  basePriceInCents: number
  currency: string
  guestsPriceInCents: number
  /** the total */
  priceInCents: number
}

/** Secrets, ids and price of a payment, shared by the steps of its checkout. */
export type StripePaymentState = {
  /** Whether the card form is open. The pay buttons are hidden meanwhile. */
  addingNewPaymentMethod: boolean
  customerEphemeralKeySecret: string
  customerId: string
  paymentIntentClientSecret: string
  /** the card chosen for this payment */
  paymentMethodId: string
  price: EventPriceBreakdown
  setupIntentClientSecret: string
}

type Update = (change: (state: StripePaymentState) => StripePaymentState) => void

const initialState: StripePaymentState = {
  addingNewPaymentMethod: false,
  customerEphemeralKeySecret: '',
  customerId: '',
  paymentIntentClientSecret: '',
  paymentMethodId: '',
  price: {
    applicationFeeInCents: 0,
    basePriceInCents: 0,
    currency: 'usd',
    guestsPriceInCents: 0,
    priceInCents: 0,
  },
  setupIntentClientSecret: '',
}

export const StripePaymentContext = createContext<readonly [StripePaymentState, Update]>([
  initialState,
  () => undefined,
])

export const useStripePaymentContext = () => useContext(StripePaymentContext)

/** Each payment needs its own provider, so that payments don't share secrets. */
export function StripePaymentContextProvider({
  children,
  initialState: overrides,
}: {
  children: ReactNode
  initialState?: Partial<StripePaymentState>
}) {
  const stateAndSetter = useState<StripePaymentState>(() => ({...initialState, ...overrides}))
  return <StripePaymentContext value={stateAndSetter}>{children}</StripePaymentContext>
}
