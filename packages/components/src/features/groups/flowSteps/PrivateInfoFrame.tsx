import type {ComponentType} from 'react'
import type {FramedStepProps} from '../../../ui/flow/StepFrame'
import {StepIntro} from '../../../ui/flow/StepIntro'
import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {PrivateInfoForm, PrivateInfoFormProvider} from '../../standIns/privateInfo'
import {useSavePrivateInfo} from './useSavePrivateInfo'

type PrivateInfoFrameProps = {
  /** The frame of the flow's steps. */
  Frame: ComponentType<FramedStepProps>
  buttonLabel?: string
  /** Names the flow in events. */
  context: string
  screen: string
}

/** The step of any flow that asks what the group around it wants to know of its members. */
export function PrivateInfoFrame({Frame, buttonLabel, context, screen}: PrivateInfoFrameProps) {
  const {t} = useTranslation()
  const {isSaving, save} = useSavePrivateInfo(context)
  return (
    <PrivateInfoFormProvider onSubmit={save}>
      {formState => (
        <Frame
          busy={isSaving}
          buttonLabel={buttonLabel}
          onNext={() => void formState.submit()}
          screen={screen}
          testIdNext={TestId.NewMember_PrivateInfo_Next}
          testIdScroll={TestId.PrivateInfo_ScrollView}
        >
          <StepIntro title={t('shared:addYourDetails')}>
            {t('shared:addYourDetailsDescription')}
          </StepIntro>
          <PrivateInfoForm context={context} formProps={formState} />
        </Frame>
      )}
    </PrivateInfoFormProvider>
  )
}
