import {t} from '@/translations/translate'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepPosition} from '@/ui/flow/useStepPosition'
import {useSystemBack} from '@/ui/flow/useSystemBack'

/** The frame of every step. */
export function CreateTopicFlowNavContainer(props: FramedStepProps) {
  const {hasPreviousStep, onBack} = useStepPosition(props.screen)
  // From the first step one leaves as from any other screen.
  useSystemBack(hasPreviousStep, onBack)
  return <StepFrame {...props} title={t('topics:startTopic')} />
}
