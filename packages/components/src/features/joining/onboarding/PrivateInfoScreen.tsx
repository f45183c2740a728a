import {PrivateInfoFrame} from '../flowSteps/PrivateInfoFrame'
import type {NewMemberOnboardingData} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'

export function PrivateInfoScreen() {
  return (
    <PrivateInfoFrame
      Frame={OnboardingNavContainer}
      context="onboarding"
      screen={NewMemberOnboardingStep.PRIVATE_INFO}
    />
  )
}

PrivateInfoScreen.shouldShow = async ({showPrivateInfoStep}: NewMemberOnboardingData) =>
  showPrivateInfoStep
