import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {HoldWhileSaving} from '@/ui/flow/HoldWhileSaving'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepPosition} from '@/ui/flow/useStepPosition'
import {useSystemBack} from '@/ui/flow/useSystemBack'
import {useNewGroupFlowState} from './NewGroupFlowContext'
import {type NewGroupFlowStep, NewGroupFlowSteps} from './NewGroupFlowSteps'

type NewGroupNavContainerProps = FramedStepProps & {screen: NewGroupFlowStep}

const captions: Partial<Record<NewGroupFlowStep, TextKey>> = {
  [NewGroupFlowSteps.EDUCATION]: 'newGroup:education',
  [NewGroupFlowSteps.EDIT_PROFILE]: 'newGroup:editProfile',
  [NewGroupFlowSteps.GROUP_NAME]: 'newGroup:groupName',
}

/** The layout of every step. */
export const NewGroupNavContainer = (props: NewGroupNavContainerProps) => (
  <HoldWhileSaving isSaving={props.busy ?? false}>
    <Frame {...props} />
  </HoldWhileSaving>
)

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
