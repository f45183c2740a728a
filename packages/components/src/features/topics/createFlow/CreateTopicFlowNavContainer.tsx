import {useContext} from 'react'
import {t} from '../../../translations/translate'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {type FramedStepProps, StepFrame} from '../../../ui/flow/StepFrame'
import {useSystemBack} from '../../../ui/flow/useSystemBack'

/** The frame of every step. */
export function CreateTopicFlowNavContainer(props: FramedStepProps) {
  const {activeColumn, columns, onBack} = useContext(GandroContext)
  const isActive = columns[activeColumn]?.screenName === props.screen
  // From the first step one leaves as from any other screen.
  useSystemBack(isActive && activeColumn > 0, onBack)
  return <StepFrame {...props} title={t('topics:startTopic')} />
}
