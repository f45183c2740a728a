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

/** Whether the sheet that sells memberships is open on a screen. */
export const PaywallVisibilityContext = createContext<
  readonly [PaywallVisibility, Dispatch<SetStateAction<PaywallVisibility>>]
>([hidden, () => undefined])

/** Each screen that can sell has one. A sign-up that ends anywhere closes the sheets of all. */
export function PaywallVisibilityContextProvider({children}: {children: ReactNode}) {
  const [visibility, setVisibility] = useState(hidden)
  const signUp = useSelector(selectGroupMembershipSignUp_CommunityId)
  const [lastSignUp, setLastSignUp] = useState(signUp)
  if (signUp !== lastSignUp) {
    setLastSignUp(signUp)
    if (!signUp) setVisibility(hidden)
  }
  // A sheet that offers the membership is drawn elsewhere, and opens the same sign-up.
  const carryOthers = use(OverlayContexts)
  const carry = (content: ReactNode) => carryOthers(provide(content))
  const provide = (content: ReactNode) => (
    <PaywallVisibilityContext value={[visibility, setVisibility]}>
      <OverlayContexts value={carry}>{content}</OverlayContexts>
    </PaywallVisibilityContext>
  )
  return provide(children)
}
