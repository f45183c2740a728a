import {use, useEffect, useEffectEvent, useRef, useState} from 'react'
import {usePaymentsDisabledReason} from '@/model/payments/account/useLinkedStripeAccount'
import {isPaywallBusy} from '@/model/payments/PaywallUiState'
import {SetActiveMembershipPlanSignUp} from '@/model/payments/stripeActions'
import {
  selectGroupMembershipSignUp_CommunityId,
  type StripeRootState,
} from '@/model/payments/stripeSelectors'
import type {AppThunk} from '@/model/store/thunk'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {PaymentsDisabledMenu} from '../account/PaymentsDisabledMenu'
import {StripeElementsProvider} from '../card/StripeElementsProvider'
import {StripeSetupIntent} from '../card/StripeSetupIntent'
import {Paywall} from './Paywall'
import {PaywallContextProvider, usePaywallState} from './PaywallContext'
import {PaywallVisibilityContext} from './PaywallVisibilityContext'

type PaywallContextualMenuProps = {
  communityId: string
  inviteId?: string
  /** Called after a purchase, even if the screen has unmounted. */
  onComplete?: () => void
  onDismiss?: () => void
  /** Shows only plans that grant this role. */
  roleId?: string
}

/** The sheet for buying a group's membership. A screen renders it once, and opens it through its context. */
export function PaywallContextualMenu(props: PaywallContextualMenuProps) {
  const [{visible}] = use(PaywallVisibilityContext)
  // Each opening gets fresh state, and the sheet isn't mounted before the first one.
  const [opening, setOpening] = useState({count: 0, visible: false})
  if (visible !== opening.visible) {
    setOpening({count: opening.count + (visible ? 1 : 0), visible})
  }
  return opening.count === 0 ? null : (
    <PaywallContextProvider key={opening.count}>
      <PaywallSheet {...props} visible={visible} />
    </PaywallContextProvider>
  )
}

/** Doesn't end a sign-up that was started for another group meanwhile. */
const endSignUp =
  (communityId: string): AppThunk<void, StripeRootState> =>
  (dispatch, getState) => {
    if (selectGroupMembershipSignUp_CommunityId(getState()) !== communityId) return
    dispatch(SetActiveMembershipPlanSignUp(''))
  }

/** Returns a function that closes this opening once, so that its timers can't close a later one. */
const useCloseOnce = (communityId: string, visible: boolean) => {
  const dispatch = useAppDispatch()
  const [, setVisibility] = use(PaywallVisibilityContext)
  const isClosed = useRef(false)
  const close = () => {
    if (isClosed.current) return false
    isClosed.current = true
    setVisibility({visible: false})
    dispatch(endSignUp(communityId))
    return true
  }
  useEffect(() => {
    if (!visible) isClosed.current = true
  }, [visible])
  const closeOnUnmount = useEffectEvent(close)
  useEffect(() => () => void closeOnUnmount(), [])
  return close
}

function PaywallSheet({
  onDismiss,
  visible,
  ...props
}: PaywallContextualMenuProps & {visible: boolean}) {
  const [{uiState}] = usePaywallState()
  const reason = usePaymentsDisabledReason(props.communityId)
  const close = useCloseOnce(props.communityId, visible)
  const dismiss = () => {
    if (close()) onDismiss?.()
  }
  if (reason) return <PaymentsDisabledMenu onDismiss={dismiss} reason={reason} visible={visible} />
  return (
    <NativeModal dismissable={!isPaywallBusy(uiState)} onDismiss={dismiss} visible={visible}>
      <StripeSetupIntent>
        <StripeElementsProvider>
          <Paywall {...props} onDismiss={dismiss} onEnd={() => void close()} />
        </StripeElementsProvider>
      </StripeSetupIntent>
    </NativeModal>
  )
}
