import {useContext} from 'react'
import {type FramedStepProps, StepFrame} from '../../../ui/flow/StepFrame'
import {useTranslation} from '../../../translations/useTranslation'
import {CommunityContext} from '../../../model/groups/CommunityContext'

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
