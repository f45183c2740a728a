import {useContext} from 'react'
import {TestId} from '../../../ui/testIds/TestId'
import {
  NewMemberOnboardingContext,
  type NewMemberOnboardingData,
} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'
import {WelcomeMessageInner} from './WelcomeMessageInner'

export function LeaderWelcomeScreen() {
  const {welcomeMessage} = useContext(NewMemberOnboardingContext)
  return (
    <OnboardingNavContainer
      screen={NewMemberOnboardingStep.WELCOME}
      testIdNext={TestId.NewMember_Welcome_Next}
    >
      <WelcomeMessageInner
        greeterUserId={welcomeMessage?.greeterUserId ?? ''}
        message={welcomeMessage?.message ?? ''}
      />
    </OnboardingNavContainer>
  )
}

/** A leader may have switched it on and said nothing yet. */
LeaderWelcomeScreen.shouldShow = async ({welcomeMessage}: NewMemberOnboardingData) =>
  welcomeMessage !== undefined &&
  welcomeMessage.enabled !== false &&
  Boolean(welcomeMessage.greeterUserId || welcomeMessage.message?.trim())
