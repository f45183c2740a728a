import {
  createContext,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
  use,
  useState,
} from 'react'
import {useSelector} from 'react-redux'
import {selectGroupMembershipSignUp_CommunityId} from '@/model/payments/stripeSelectors'
import {OverlayContexts} from '@/ui/overlays/layers/overlayContexts'

type PaywallVisibility = {visible: boolean}

const hidden: PaywallVisibility = {visible: false}

/** Whether the paywall sheet of a screen is open. */
export const PaywallVisibilityContext = createContext<
  readonly [PaywallVisibility, Dispatch<SetStateAction<PaywallVisibility>>]
>([hidden, () => undefined])

/** Each screen with a paywall has its own provider. When a sign-up ends, the sheets of all screens close. */
export function PaywallVisibilityContextProvider({children}: {children: ReactNode}) {
  const [visibility, setVisibility] = useState(hidden)
  const signUp = useSelector(selectGroupMembershipSignUp_CommunityId)
  const [lastSignUp, setLastSignUp] = useState(signUp)
  if (signUp !== lastSignUp) {
    setLastSignUp(signUp)
    if (!signUp) setVisibility(hidden)
  }
  // Sheets are rendered outside the screen's tree, but their content can open this paywall too.
  const wrapOuter = use(OverlayContexts)
  const wrapOverlay = (content: ReactNode) => wrapOuter(provide(content))
  const provide = (content: ReactNode) => (
    <PaywallVisibilityContext value={[visibility, setVisibility]}>
      <OverlayContexts value={wrapOverlay}>{content}</OverlayContexts>
    </PaywallVisibilityContext>
  )
  return provide(children)
}
