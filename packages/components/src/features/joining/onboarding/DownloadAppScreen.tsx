import {useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {TestId} from '@/ui/testIds/TestId'
import {DownloadAppFrame} from '../flowSteps/DownloadAppFrame'
import type {NewMemberOnboardingData} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'

export function DownloadAppScreen() {
  const {communityId} = useContext(CommunityContext)
  return (
    <DownloadAppFrame
      Frame={OnboardingNavContainer}
      context="onboarding"
      locationPath={communityId && ZorviLinks.Members(communityId)}
      screen={NewMemberOnboardingStep.DOWNLOAD_APP}
      testIdNext={TestId.NewMember_DownloadApp_Next}
      testIdSkip={TestId.NewMember_DownloadApp_Skip}
    />
  )
}

DownloadAppScreen.shouldShow = async ({showDownloadAppScreen}: NewMemberOnboardingData) =>
  showDownloadAppScreen
