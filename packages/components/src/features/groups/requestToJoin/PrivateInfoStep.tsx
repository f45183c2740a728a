import {useContext} from 'react'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {PrivateInfoForm, PrivateInfoFormProvider} from '../../standIns/privateInfo'
import {StepIntro} from '../onboarding/StepIntro'
import {useSavePrivateInfo} from '../onboarding/useSavePrivateInfo'
import {type RequestToJoinConditions, RequestToJoinFlowSteps} from './RequestToJoinFlowContext'
import {RequestToJoinNavContainer} from './RequestToJoinNavContainer'

const context = 'requestToJoinFlow'

export function PrivateInfoStep() {
  const {t} = useTranslation()
  const {onDismiss} = useContext(GandroContext)
  const {isSaving, save} = useSavePrivateInfo(context)
  return (
    <PrivateInfoFormProvider onSubmit={save}>
      {formState => (
        <RequestToJoinNavContainer
          busy={isSaving}
          onDismiss={onDismiss}
          onNext={() => void formState.submit()}
          screen={RequestToJoinFlowSteps.PRIVATE_INFO}
          testIdNext={TestId.NewMember_PrivateInfo_Next}
          testIdScroll={TestId.PrivateInfo_ScrollView}
        >
          <StepIntro title={t('shared:addYourDetails')}>
            {t('shared:addYourDetailsDescription')}
          </StepIntro>
          <PrivateInfoForm context={context} formProps={formState} />
        </RequestToJoinNavContainer>
      )}
    </PrivateInfoFormProvider>
  )
}

PrivateInfoStep.shouldShow = async ({requiresPrivateInfo}: RequestToJoinConditions) =>
  requiresPrivateInfo
