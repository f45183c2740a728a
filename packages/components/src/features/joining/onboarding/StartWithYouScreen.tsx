import {useContext, useState} from 'react'
import {useSelector} from 'react-redux'
import {EditUserProfile} from '@/features/account/editProfile/EditUserProfile'
import {EditUserProfileMode, EditUserProfileState} from '@/model/account/editUserProfileState'
import {selectActiveCommunityProfile} from '@/model/groups/communitiesSelectors'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {NewMemberOnboardingData} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'

export function StartWithYouScreen() {
  const {t} = useTranslation()
  const {onNext} = useContext(GandroContext)
  const {communityId = '', communityName = ''} = useSelector(selectActiveCommunityProfile)
  const [state, setState] = useState<EditUserProfileState>(EditUserProfileState.EMPTY)
  return (
    <OnboardingNavContainer
      busy={state === EditUserProfileState.SUBMIT_START}
      onNext={() => setState(EditUserProfileState.SUBMIT_START)}
      screen={NewMemberOnboardingStep.PROFILE}
      testIdNext={TestId.NewMember_StartWithYou_Next}
    >
      <StepIntro title={t('newMemberOnboardings:startWithYou')}>
        <TranslatedMarkup
          components={{bold: <ZorviTypography variant="body1-semibold" />}}
          i18nKey="newMemberOnboardings:startWithYouBody"
          values={{communityName}}
        />
      </StepIntro>
      <EditUserProfile
        communityId={communityId}
        hideLongFormFields
        mode={EditUserProfileMode.NEW_MEMBER_ONBOARDING}
        onComplete={() => onNext()}
        setState={setState}
        state={state}
      />
    </OnboardingNavContainer>
  )
}

StartWithYouScreen.shouldShow = async ({showProfileStep}: NewMemberOnboardingData) =>
  showProfileStep
