import {
  createContext,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
  useContext,
  useState,
} from 'react'
import {useStore} from 'react-redux'
import {type PaywallState, PaywallUiState} from '@/model/payments/PaywallUiState'
import {selectPersistedPaywallState, type StripeRootState} from '@/model/payments/stripeSelectors'

const initialState: PaywallState = {
  columnIndex: 0,
  priceId: '',
  uiState: PaywallUiState.IDLE,
}

/** What the sheet that sells memberships shows. */
export const PaywallContext = createContext<
  readonly [PaywallState, Dispatch<SetStateAction<PaywallState>>]
>([initialState, () => undefined])

/** Changes some fields and keeps the others. */
export const usePaywallState = () => {
  const [state, setState] = useContext(PaywallContext)
  const update = (fields: Partial<PaywallState>) => setState(held => ({...held, ...fields}))
  return [state, update] as const
}

/** One for each opening of the sheet; it goes on where an earlier one was kept. */
export function PaywallContextProvider({
  children,
  initialState: given,
}: {
  children: ReactNode
  initialState?: Partial<PaywallState>
}) {
  const store = useStore<StripeRootState>()
  const state = useState<PaywallState>(() => ({
    ...initialState,
    ...given,
    ...selectPersistedPaywallState(store.getState()),
  }))
  return <PaywallContext value={state}>{children}</PaywallContext>
}
