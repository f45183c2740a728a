import {useIsFocused} from '@react-navigation/native'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepPlace} from '@/ui/flow/useStepPlace'
import {useSystemBack} from '@/ui/flow/useSystemBack'
import {useNewGroupFlowState} from './NewGroupFlowContext'
import {type NewGroupFlowStep, NewGroupFlowSteps} from './NewGroupFlowSteps'

type NewGroupNavContainerProps = FramedStepProps & {screen: NewGroupFlowStep}

const captions: Partial<Record<NewGroupFlowStep, TextKey>> = {
  [NewGroupFlowSteps.EDUCATION]: 'newGroup:education',
  [NewGroupFlowSteps.EDIT_PROFILE]: 'newGroup:editProfile',
  [NewGroupFlowSteps.GROUP_NAME]: 'newGroup:groupName',
}

/** The frame of every step. Nobody leaves a step that is being saved. */
export function NewGroupNavContainer({
  backDisabled = false,
  busy = false,
  screen,
  ...stepProps
}: NewGroupNavContainerProps) {
  const {t} = useTranslation()
  const {hasWayBack, onBack} = useStepPlace(screen)
  const [{communityName, communityPhotoUri}] = useNewGroupFlowState()
  const caption = captions[screen]
  const canGoBack = !backDisabled && !busy
  // A profile that lies over the flow goes first; from the first step one leaves as from any screen.
  const isFocused = useIsFocused()
  useSystemBack(isFocused && hasWayBack, () => canGoBack && onBack())

  return (
    <StepFrame
      buttonLabel={t('shared:next')}
      {...stepProps}
      backDisabled={!canGoBack}
      busy={busy}
      closeButton={false}
      entityImageUrl={communityPhotoUri}
      entityName={caption ? t(caption) : communityName}
      screen={screen}
      title={t('newGroup:newGroup')}
    />
  )
}
