import {useContext} from 'react'
import {CommunityContext} from '../../../model/groups/CommunityContext'
import {useTranslation} from '../../../translations/useTranslation'
import {type FramedStepProps, StepFrame} from '../../../ui/flow/StepFrame'

/** The frame of every onboarding step but the last. */
export function OnboardingNavContainer(props: FramedStepProps) {
  const {t} = useTranslation()
  const {communityProfile} = useContext(CommunityContext)
  return (
    <StepFrame
      {...props}
      entityImageUrl={communityProfile?.heroImageUrl}
      entityName={communityProfile?.communityName}
      title={t('newMemberOnboardings:joinGroup')}
    />
  )
}
