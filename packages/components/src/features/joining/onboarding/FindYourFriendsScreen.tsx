import {useContext} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {ContactsPicture} from '@/features/invites/contacts/ContactsPicture'
import {useContactsStep} from '@/features/invites/contacts/useContactsStep'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZeroStateCard} from '@/ui/cards/NewZeroStateCard'
import {StepIntro} from '@/ui/flow/StepIntro'
import {TestId} from '@/ui/testIds/TestId'
import type {NewMemberOnboardingData} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'

export function FindYourFriendsScreen() {
  const {t} = useTranslation()
  const {E2E_TEST_MODE = false} = useZorviConfig()
  const {communityProfile} = useContext(CommunityContext)
  const {enable, isAsking, skip} = useContactsStep({
    context: 'onboarding',
    isGranted: E2E_TEST_MODE,
    screen: 'FindYourFriends',
  })
  return (
    <OnboardingNavContainer
      busy={isAsking}
      buttonLabel={t('permissions:enableContacts')}
      onNext={enable}
      onSkip={skip}
      screen={NewMemberOnboardingStep.FIND_YOUR_FRIENDS}
      testIdNext={TestId.NewMember_FindYourFriends_Next}
    >
      <StepIntro title={t('invites:syncContactsTitle')} />
      <NewZeroStateCard
        body={
          communityProfile?.communityName
            ? t('groupDiscovery:findMembersYouKnow', {
                communityName: communityProfile.communityName,
              })
            : t('groupDiscovery:findMembersYouKnowHere')
        }
        image={<ContactsPicture />}
        title={t('groupDiscovery:seeWhoYouKnow')}
      />
    </OnboardingNavContainer>
  )
}

FindYourFriendsScreen.shouldShow = async ({showFindYourFriendsStep}: NewMemberOnboardingData) =>
  showFindYourFriendsStep
