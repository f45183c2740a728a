import {type ComponentType, useContext, useState} from 'react'
import {AnswersGuard} from '@/features/account/privateInfo/AnswersGuard'
import {PrivateInfoForm} from '@/features/account/privateInfo/PrivateInfoForm'
import {PrivateInfoFormProvider} from '@/features/account/privateInfo/PrivateInfoFormProvider'
import {useSavePrivateInfo} from '@/features/account/privateInfo/useSavePrivateInfo'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import type {FramedStepProps} from '@/ui/flow/StepFrame'
import {StepIntro} from '@/ui/flow/StepIntro'
import {TestId} from '@/ui/testIds/TestId'

type PrivateInfoFrameProps = {
  /** The layout of the flow's steps. */
  Frame: ComponentType<FramedStepProps>
  buttonLabel?: string
  /** The flow's name in analytics events. */
  context: string
  screen: string
}

/** A step, for use in any flow, that asks for the private details that the group requires. */
export function PrivateInfoFrame({Frame, buttonLabel, context, screen}: PrivateInfoFrameProps) {
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const {onNext} = useContext(GandroContext)
  const [isSaved, setIsSaved] = useState(false)
  const {isSaving, save} = useSavePrivateInfo({
    communityId,
    context,
    errorMessage: 'saving private info',
    onSaved: () => {
      setIsSaved(true)
      return onNext()
    },
  })
  return (
    <PrivateInfoFormProvider onSubmit={save}>
      {formState => (
        <Frame
          busy={isSaving}
          buttonLabel={buttonLabel}
          onNext={formState.submit}
          screen={screen}
          testIdNext={TestId.NewMember_PrivateInfo_Next}
          testIdScroll={TestId.PrivateInfo_ScrollView}
        >
          <AnswersGuard formState={formState} isSaved={isSaved} isSaving={isSaving} />
          <StepIntro title={t('shared:addYourDetails')}>
            {t('shared:addYourDetailsDescription')}
          </StepIntro>
          <PrivateInfoForm context={context} formProps={formState} />
        </Frame>
      )}
    </PrivateInfoFormProvider>
  )
}
