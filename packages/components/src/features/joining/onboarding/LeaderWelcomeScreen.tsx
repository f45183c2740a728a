import {useContext} from 'react'
import {greetsNewMembers} from '@/model/groups/welcome/welcomeMessage'
import {TestId} from '@/ui/testIds/TestId'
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

LeaderWelcomeScreen.shouldShow = async ({welcomeMessage}: NewMemberOnboardingData) =>
  greetsNewMembers(welcomeMessage)
