import {useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepPosition} from '@/ui/flow/useStepPosition'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'

/** The layout of every onboarding step except the last. */
export function OnboardingNavContainer(props: FramedStepProps) {
  const {t} = useTranslation()
  const {communityProfile} = useContext(CommunityContext)
  const {hasPreviousStep, onBack} = useStepPosition(props.screen)
  // On the first step, Android's back button opens the drawer, like on other top-level screens.
  useHardwareBack(hasPreviousStep, onBack)
  return (
    <StepFrame
      {...props}
      entityImageUrl={communityProfile?.heroImageUrl}
      entityName={communityProfile?.communityName}
      title={t('newMemberOnboardings:joinGroup')}
    />
  )
}
