import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {PrivateInfoForm, PrivateInfoFormProvider} from '../../standIns/privateInfo'
import type {NewMemberOnboardingData} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'
import {StepIntro} from './StepIntro'
import {useSavePrivateInfo} from './useSavePrivateInfo'

export function PrivateInfoScreen() {
  const {t} = useTranslation()
  const {isSaving, save} = useSavePrivateInfo('onboarding')
  return (
    <PrivateInfoFormProvider onSubmit={save}>
      {formState => (
        <OnboardingNavContainer
          busy={isSaving}
          onNext={() => void formState.submit()}
          screen={NewMemberOnboardingStep.PRIVATE_INFO}
          testIdNext={TestId.NewMember_PrivateInfo_Next}
          testIdScroll={TestId.PrivateInfo_ScrollView}
        >
          <StepIntro title={t('shared:addYourDetails')}>
            {t('shared:addYourDetailsDescription')}
          </StepIntro>
          <PrivateInfoForm context="onboarding" formProps={formState} />
        </OnboardingNavContainer>
      )}
    </PrivateInfoFormProvider>
  )
}

PrivateInfoScreen.shouldShow = async ({showPrivateInfoStep}: NewMemberOnboardingData) =>
  showPrivateInfoStep
