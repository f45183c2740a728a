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

/** The state of the paywall sheet. */
export const PaywallContext = createContext<
  readonly [PaywallState, Dispatch<SetStateAction<PaywallState>>]
>([initialState, () => undefined])

/** Updates are merged into the state. */
export const usePaywallState = () => {
  const [state, setState] = useContext(PaywallContext)
  const update = (fields: Partial<PaywallState>) => setState(previous => ({...previous, ...fields}))
  return [state, update] as const
}

/** Created for each opening of the sheet. Continues from the persisted state, if there is one. */
export function PaywallContextProvider({
  children,
  initialState: overrides,
}: {
  children: ReactNode
  initialState?: Partial<PaywallState>
}) {
  const store = useStore<StripeRootState>()
  const state = useState<PaywallState>(() => ({
    ...initialState,
    ...overrides,
    ...selectPersistedPaywallState(store.getState()),
  }))
  return <PaywallContext value={state}>{children}</PaywallContext>
}
