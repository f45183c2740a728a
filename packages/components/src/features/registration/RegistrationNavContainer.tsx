import {useContext} from 'react'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepBackButton} from '@/ui/flow/useStepBackButton'
import {useDismissOverlay} from '@/ui/overlays/layers/sendingOverlay'
import {useRegistrationFlow} from './RegistrationFlowContext'

/**
 * The frame of the flow's steps. While an RSVP is being saved, Back and Close both close the modal, which
 * waits for the request first. During a payment, the user can't leave.
 */
export function RegistrationNavContainer(props: FramedStepProps) {
  const {isSaving} = useRegistrationFlow()
  const flow = useContext(GandroContext)
  const leave = useDismissOverlay()
  return (
    <GandroContext value={isSaving ? {...flow, onBack: leave, onDismiss: leave} : flow}>
      <Frame {...props} />
    </GandroContext>
  )
}

function Frame(props: FramedStepProps) {
  const {isPaying, isSaving, state} = useRegistrationFlow()
  const {t} = useTranslation()
  useStepBackButton(props.screen, {backDisabled: props.backDisabled, locked: isPaying})
  return (
    <StepFrame
      {...props}
      busy={props.busy || isPaying || isSaving}
      entityImageUrl={state.event.image}
      entityName={state.event.name}
      locked={isPaying}
      title={t('events:eventRegistration')}
    />
  )
}
