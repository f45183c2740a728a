import {createContext, type ReactNode, useContext, useState} from 'react'

export type EventPriceBreakdown = {
  /** the service fee */
  applicationFeeInCents: number
  basePriceInCents: number
  currency: string
  guestsPriceInCents: number
  /** the sum of all */
  priceInCents: number
}

/** The secrets, ids and price of one payment, shared by the screens that lead to it. */
export type StripePaymentState = {
  /** A card is being typed, and the buttons that would pay are out of the way. */
  addingNewPaymentMethod: boolean
  customerEphemeralKeySecret: string
  customerId: string
  paymentIntentClientSecret: string
  /** the card that was chosen for this payment */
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

/** Each payment has a provider of its own, so that two never share a secret. */
export function StripePaymentContextProvider({
  children,
  initialState: given,
}: {
  children: ReactNode
  initialState?: Partial<StripePaymentState>
}) {
  const payment = useState<StripePaymentState>(() => ({...initialState, ...given}))
  return <StripePaymentContext value={payment}>{children}</StripePaymentContext>
}
