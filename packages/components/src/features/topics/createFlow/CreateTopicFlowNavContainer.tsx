import {t} from '@/translations/translate'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepPosition} from '@/ui/flow/useStepPosition'
import {useSystemBack} from '@/ui/flow/useSystemBack'

/** The layout of each step. */
export function CreateTopicFlowNavContainer(props: FramedStepProps) {
  const {hasPreviousStep, onBack} = useStepPosition(props.screen)
  // On the first step, the back button leaves the screen as usual.
  useSystemBack(hasPreviousStep, onBack)
  return <StepFrame {...props} title={t('topics:startTopic')} />
}
