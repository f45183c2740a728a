import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'

type IncompletePaymentState = {uiState: 'hidden' | 'paymentSuccess'}

const hidden: IncompletePaymentState = {uiState: 'hidden'}

/** Whether a payment made on this screen is being celebrated. */
export const IncompletePaymentContext = createContext<
  readonly [IncompletePaymentState, Dispatch<SetStateAction<IncompletePaymentState>>]
>([hidden, () => undefined])

export function IncompletePaymentContextProvider({children}: {children: ReactNode}) {
  const state = useState(hidden)
  return <IncompletePaymentContext value={state}>{children}</IncompletePaymentContext>
}
