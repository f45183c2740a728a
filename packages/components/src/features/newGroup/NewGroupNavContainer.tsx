import {useIsFocused} from '@react-navigation/native'
import {useContext} from 'react'
import {GandroContext} from '../../ui/flow/GandroContext'
import {type FramedStepProps, StepFrame} from '../../ui/flow/StepFrame'
import {useSystemBack} from '../../ui/flow/useSystemBack'
import {useTranslation} from '../../translations/useTranslation'
import {useNewGroupFlowState} from './NewGroupFlowContext'
import {type NewGroupFlowStep, NewGroupFlowSteps} from './NewGroupFlowSteps'
import {NewGroupTexts} from './newGroupTexts'

type NewGroupNavContainerProps = FramedStepProps & {screen: NewGroupFlowStep}

const captions: Partial<Record<NewGroupFlowStep, string>> = {
  [NewGroupFlowSteps.EDUCATION]: NewGroupTexts.education,
  [NewGroupFlowSteps.EDIT_PROFILE]: NewGroupTexts.editProfile,
  [NewGroupFlowSteps.GROUP_NAME]: NewGroupTexts.groupName,
}

/** The frame of every step. Nobody leaves a step that is being saved. */
export function NewGroupNavContainer({
  backDisabled = false,
  busy = false,
  screen,
  ...stepProps
}: NewGroupNavContainerProps) {
  const {t} = useTranslation()
  const {activeColumn, columns, onBack} = useContext(GandroContext)
  const [{communityName, communityPhotoUri}] = useNewGroupFlowState()
  const isActive = columns[activeColumn]?.screenName === screen
  const canGoBack = !backDisabled && !busy
  // A profile that lies over the flow goes first; from the first step one leaves as from any screen.
  const isFocused = useIsFocused()
  useSystemBack(isFocused && isActive && activeColumn > 0, () => canGoBack && onBack())

  return (
    <StepFrame
      buttonLabel={t('shared:next')}
      {...stepProps}
      backDisabled={!canGoBack}
      busy={busy}
      closeButton={false}
      entityImageUrl={communityPhotoUri}
      entityName={captions[screen] ?? communityName}
      screen={screen}
      title={t('newGroup:newGroup')}
    />
  )
}
