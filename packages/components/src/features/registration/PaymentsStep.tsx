import {useContext, useEffect} from 'react'
import {PaymentsDisabledMenu} from '@/features/payments/account/PaymentsDisabledMenu'
import {StripeElementsProvider} from '@/features/payments/card/StripeElementsProvider'
import {StripePaymentContextProvider} from '@/features/payments/card/StripePaymentContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {usePaymentsDisabledReason} from '@/model/payments/account/useLinkedStripeAccount'
import type {RegistrationChoice} from '@/model/registration/registrationRules'
import {getPartyPrice, getPendingType, isPaymentDue} from '@/model/registration/registrationRules'
import {GandroContext} from '@/ui/flow/GandroContext'
import type {GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {EventPaymentMenu} from './EventPaymentMenu'
import {type RegistrationFlowState, useRegistrationFlow} from './RegistrationFlowContext'

/** The payment step of a registration. */
export function PaymentsStep({screenName, visible}: GandroStepComponentProps) {
  const logger = useLoggingService()
  const {onBack, onNext} = useContext(GandroContext)
  const {state} = useRegistrationFlow()
  const reason = usePaymentsDisabledReason(state.event.communityId)
  useEffect(() => void WarmUpFunction('api-create', logger), [logger])
  if (!visible) return null
  if (reason) return <PaymentsDisabledMenu onDismiss={onBack} reason={reason} visible />

  const {ofGuests: guestsPrice, own: ownPrice} = getPartyPrice(state)
  const currency = getPendingType(state)?.currency || state.event.currency || 'usd'
  // Each visit starts a new payment, because guests and price may have changed.
  return (
    <StripePaymentContextProvider
      initialState={{
        price: {
          applicationFeeInCents: 0,
          basePriceInCents: ownPrice,
          currency,
          guestsPriceInCents: guestsPrice,
          priceInCents: ownPrice + guestsPrice,
        },
      }}
    >
      <StripeElementsProvider>
        <EventPaymentMenu onBack={onBack} onSuccess={() => void onNext()} screenName={screenName} />
      </StripeElementsProvider>
    </StripePaymentContextProvider>
  )
}

type StepData = RegistrationFlowState & {
  updateRsvp: (choice: RegistrationChoice) => Promise<void>
}

/** Skips the step if nothing has to be paid, and saves the registration instead. */
PaymentsStep.shouldShow = async ({updateRsvp, ...state}: StepData) => {
  if (isPaymentDue(state)) return true
  await updateRsvp(state)
  return false
}
