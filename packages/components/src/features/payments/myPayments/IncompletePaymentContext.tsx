import {createContext, type Dispatch, type ReactNode, type SetStateAction, useState} from 'react'

type IncompletePaymentState = {uiState: 'hidden' | 'paymentSuccess'}

const hidden: IncompletePaymentState = {uiState: 'hidden'}

/** Whether the success message for a payment is visible. */
export const IncompletePaymentContext = createContext<
  readonly [IncompletePaymentState, Dispatch<SetStateAction<IncompletePaymentState>>]
>([hidden, () => undefined])

export function IncompletePaymentContextProvider({children}: {children: ReactNode}) {
  const state = useState(hidden)
  return <IncompletePaymentContext value={state}>{children}</IncompletePaymentContext>
}
