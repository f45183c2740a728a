import {useTranslation} from '@/translations/useTranslation'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useWindowBack} from '@/ui/flow/useWindowBack'
import {useRegistrationFlow} from './RegistrationFlowContext'

/** The frame of the flow's steps. While something is being saved there is no way out of it. */
export function RegistrationNavContainer(props: FramedStepProps) {
  const {isSaving, state} = useRegistrationFlow()
  const {t} = useTranslation()
  useWindowBack(props.screen, {backDisabled: props.backDisabled, locked: isSaving})
  return (
    <StepFrame
      {...props}
      busy={props.busy || isSaving}
      entityImageUrl={state.event.image}
      entityName={state.event.name}
      locked={isSaving}
      title={t('events:eventRegistration')}
    />
  )
}
