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
  /** After a purchase; it runs even when the screen is long gone. */
  onComplete?: () => void
  onDismiss?: () => void
  /** Only the plans that bring this role. */
  roleId?: string
}

/** The sheet that sells a group's memberships. A screen places it once and opens it by its context. */
export function PaywallContextualMenu(props: PaywallContextualMenuProps) {
  const [{visible}] = use(PaywallVisibilityContext)
  // Every opening begins afresh, and most screens never open it.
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

/** Another group's sign-up may have begun meanwhile: that one stays. */
const endSignUp =
  (communityId: string): AppThunk<void, StripeRootState> =>
  (dispatch, getState) => {
    if (selectGroupMembershipSignUp_CommunityId(getState()) !== communityId) return
    dispatch(SetActiveMembershipPlanSignUp(''))
  }

/** Ends this opening once, whoever ends it: its timers must not close a later one. */
const useEnding = (communityId: string, visible: boolean) => {
  const dispatch = useAppDispatch()
  const [, setVisibility] = use(PaywallVisibilityContext)
  const hasEnded = useRef(false)
  const end = () => {
    if (hasEnded.current) return false
    hasEnded.current = true
    setVisibility({visible: false})
    dispatch(endSignUp(communityId))
    return true
  }
  useEffect(() => {
    if (!visible) hasEnded.current = true
  }, [visible])
  const endWithScreen = useEffectEvent(end)
  useEffect(() => () => void endWithScreen(), [])
  return end
}

function PaywallSheet({
  onDismiss,
  visible,
  ...props
}: PaywallContextualMenuProps & {visible: boolean}) {
  const [{uiState}] = usePaywallState()
  const reason = usePaymentsDisabledReason(props.communityId)
  const end = useEnding(props.communityId, visible)
  const dismiss = () => {
    if (end()) onDismiss?.()
  }
  if (reason) return <PaymentsDisabledMenu onDismiss={dismiss} reason={reason} visible={visible} />
  return (
    <NativeModal dismissable={!isPaywallBusy(uiState)} onDismiss={dismiss} visible={visible}>
      <StripeSetupIntent>
        <StripeElementsProvider>
          <Paywall {...props} onDismiss={dismiss} onEnd={() => void end()} />
        </StripeElementsProvider>
      </StripeSetupIntent>
    </NativeModal>
  )
}
