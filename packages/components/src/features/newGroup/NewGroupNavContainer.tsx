import {useIsFocused} from '@react-navigation/native'
import {useContext} from 'react'
import type {TextKey} from '../../translations/textKeys'
import {useTranslation} from '../../translations/useTranslation'
import {GandroContext} from '../../ui/flow/GandroContext'
import {type FramedStepProps, StepFrame} from '../../ui/flow/StepFrame'
import {useSystemBack} from '../../ui/flow/useSystemBack'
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
  const {activeColumn, columns, onBack} = useContext(GandroContext)
  const [{communityName, communityPhotoUri}] = useNewGroupFlowState()
  const caption = captions[screen]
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
      entityName={caption ? t(caption) : communityName}
      screen={screen}
      title={t('newGroup:newGroup')}
    />
  )
}
