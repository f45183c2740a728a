/*
 * Runs the phone verification flow in a sheet and logs how it ends. The first step reports the
 * sent code through the context; it is kept here, above the steps, so that the code step can read
 * the number and id. Closing can start from a step, through the context, or from the flow
 * container, and both ways log an event before calling `onDismiss`.
 */
import {type ComponentProps, useEffect, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {VerificationAdapter} from '@/model/auth/phoneVerification/VerificationAdapter'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {GandroContainer} from '@/ui/flow/GandroContainer'
import {GandroStep} from '@/ui/flow/GandroStep'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {PhoneNumberStep, SuccessStep, VerificationCodeStep} from './dialogSteps'
import {
  PhoneVerificationDialogStep,
  type SentCode,
  VerificationContext,
} from './VerificationContext'

/**
 * `onDismiss` is declared anew because the sheet can't be dismissed by itself: here it is required
 * and takes no arguments.
 */
type PhoneVerificationDialogProps = Omit<
  ComponentProps<typeof ZorviContextualMenu>,
  'children' | 'onDismiss'
> & {
  onDismiss: () => void
  verificationAdapter: VerificationAdapter
}

const variant = 'embedded-verification'

/** Sheet with three steps: phone number, code and confirmation. Only its buttons close it. */
export function PhoneVerificationDialog({
  onDismiss,
  verificationAdapter,
  visible,
  ...sheetProps
}: PhoneVerificationDialogProps) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  // Null until a code has been sent, so the context then has null for the country, number and id.
  const [sentCode, setSentCode] = useState<SentCode | null>(null)

  // Each change to visible counts as one impression. The event goes to analytics, while the
  // counter is what the nudge reads to decide whether it is due.
  useEffect(() => {
    if (!visible) return
    logger.logEvent(AnalyticsEvent.PhoneVerification_NudgeImpression, {variant})
    void dispatch(IncrementUserInteraction(AnalyticsEvent.PhoneVerification_NudgeImpression))
  }, [dispatch, logger, visible])

  const logAccepted = () =>
    logger.logEvent(AnalyticsEvent.PhoneVerification_NudgeAccepted, {variant})

  // Closing from the success step counts as accepted, because the number is verified by then.
  // Closing from the first step logs a dismissal with the source `PhoneNumber`.
  const closeFrom = ({step}: {step: PhoneVerificationDialogStep}) => {
    if (step === PhoneVerificationDialogStep.Success) logAccepted()
    else logger.logEvent(AnalyticsEvent.PhoneVerification_NudgeDismissed, {source: step, variant})
    onDismiss()
  }

  return (
    <ZorviContextualMenu {...sheetProps} dismissable={false} visible={visible}>
      <VerificationContext
        value={{
          country: sentCode?.country ?? null,
          onCodeSent: setSentCode,
          onDismiss: closeFrom,
          phoneNumber: sentCode?.phoneNumber ?? null,
          verificationAdapter,
          verificationId: sentCode?.verificationId ?? null,
        }}
      >
        <GandroContainer
          context="phoneVerificationDialog"
          onComplete={logAccepted}
          onDismiss={completed => {
            // A completed flow isn't logged as dismissed; `onComplete` logs its acceptance.
            if (!completed) {
              logger.logEvent(AnalyticsEvent.PhoneVerification_NudgeDismissed, {variant})
            }
            onDismiss()
          }}
        >
          <GandroStep
            component={PhoneNumberStep}
            screenName={PhoneVerificationDialogStep.PhoneNumber}
          />
          <GandroStep
            component={VerificationCodeStep}
            screenName={PhoneVerificationDialogStep.VerificationCode}
          />
          <GandroStep component={SuccessStep} screenName={PhoneVerificationDialogStep.Success} />
        </GandroContainer>
      </VerificationContext>
    </ZorviContextualMenu>
  )
}
