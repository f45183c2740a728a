import {useContext, useState} from 'react'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepPosition} from '@/ui/flow/useStepPosition'
import {useSystemBack} from '@/ui/flow/useSystemBack'
import {SlowSaveDialog} from '@/ui/forms/SlowSaveDialog'
import {useNewGroupFlowState} from './NewGroupFlowContext'
import {type NewGroupFlowStep, NewGroupFlowSteps} from './NewGroupFlowSteps'

type NewGroupNavContainerProps = FramedStepProps & {screen: NewGroupFlowStep}

const captions: Partial<Record<NewGroupFlowStep, TextKey>> = {
  [NewGroupFlowSteps.EDUCATION]: 'newGroup:education',
  [NewGroupFlowSteps.EDIT_PROFILE]: 'newGroup:editProfile',
  [NewGroupFlowSteps.GROUP_NAME]: 'newGroup:groupName',
}

/** The layout of every step. Going back during a slow save opens a dialog that asks for confirmation. */
export function NewGroupNavContainer(props: NewGroupNavContainerProps) {
  const flow = useContext(GandroContext)
  /** A new object each time the user tries to go back during a save. */
  const [attempt, setAttempt] = useState<object | null>(null)
  if (attempt && !props.busy) setAttempt(null)
  const leave = () => {
    setAttempt(null)
    flow.onBack()
  }
  return (
    <GandroContext value={props.busy ? {...flow, onBack: () => setAttempt({})} : flow}>
      <Frame {...props} />
      {attempt && <SlowSaveDialog attempt={attempt} onLeave={leave} />}
    </GandroContext>
  )
}

function Frame(props: NewGroupNavContainerProps) {
  const {t} = useTranslation()
  const {hasPreviousStep, onBack} = useStepPosition(props.screen)
  const [{communityName, communityPhotoUri}] = useNewGroupFlowState()
  const caption = captions[props.screen]
  // On the first step, going back leaves the screen as usual.
  useSystemBack(hasPreviousStep, onBack)

  return (
    <StepFrame
      buttonLabel={t('shared:next')}
      {...props}
      closeButton={false}
      entityImageUrl={communityPhotoUri}
      entityName={caption ? t(caption) : communityName}
      title={t('newGroup:newGroup')}
    />
  )
}
