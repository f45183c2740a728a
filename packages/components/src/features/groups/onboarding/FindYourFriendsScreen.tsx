import {useContext, useState} from 'react'
import {useZorviConfig} from '../../../config/ZorviConfigContext'
import {NewZeroStateCard} from '../../../ui/cards/NewZeroStateCard'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {ContactsPicture} from '../../invites/contacts/ContactsPicture'
import {useContactsPermissions} from '../../invites/contacts/useContactsPermissions'
import {useContactsQuery} from '../../invites/contacts/useContactsQuery'
import {CommunityContext} from '../CommunityContext'
import type {NewMemberOnboardingData} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'
import {StepIntro} from '../../../ui/flow/StepIntro'

const context = 'onboarding'

export function FindYourFriendsScreen() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {E2E_TEST_MODE = false} = useZorviConfig()
  const {communityProfile} = useContext(CommunityContext)
  const {onNext} = useContext(GandroContext)
  const {requestPermissions} = useContactsPermissions({enabled: true})
  // Tells the back end of the contacts as soon as they may be read.
  useContactsQuery({enabled: true, upload: true})
  const [isAsking, setIsAsking] = useState(false)

  const enable = async () => {
    setIsAsking(true)
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Enable, {context})
    try {
      const isGranted = E2E_TEST_MODE || (await requestPermissions('FindYourFriends', true))
      if (isGranted) await onNext()
    } catch {
      // The step stays, and the button can be pressed again.
    }
    setIsAsking(false)
  }

  return (
    <OnboardingNavContainer
      busy={isAsking}
      buttonLabel={t('permissions:enableContacts')}
      onNext={() => void enable()}
      onSkip={() => {
        logger.logEvent(AnalyticsEvent.ContactsPermissions_Skip, {context})
        void onNext()
      }}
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
