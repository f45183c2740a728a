import {useContext, useState} from 'react'
import {EditUserProfile} from '@/features/account/editProfile/EditUserProfile'
import {EditUserProfileMode, EditUserProfileState} from '@/model/account/editUserProfileState'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {DismissKeyboard} from '@/ui/keyboard/DismissKeyboard'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {type RequestToJoinConditions, RequestToJoinFlowSteps} from './RequestToJoinFlowContext'
import {RequestToJoinNavContainer} from './RequestToJoinNavContainer'

export function ProfileInfoStep() {
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const {onNext} = useContext(GandroContext)
  const [state, setState] = useState<EditUserProfileState>(EditUserProfileState.EMPTY)
  return (
    <RequestToJoinNavContainer
      busy={state === EditUserProfileState.SUBMIT_START}
      onNext={() => setState(EditUserProfileState.SUBMIT_START)}
      screen={RequestToJoinFlowSteps.PROFILE}
      testIdNext={TestId.Discovery_SaveUserProfile}
      testIdScroll={TestId.ProfileInfo_ScrollView}
    >
      <DismissKeyboard style={{gap: StyleConstants.SPACING}}>
        <StepIntro title={t('userProfile:joinRequestSent')} />
        <EditUserProfile
          communityId={communityId}
          mode={EditUserProfileMode.EXPRESS_INTEREST}
          onComplete={() => onNext()}
          setState={setState}
          state={state}
        />
      </DismissKeyboard>
    </RequestToJoinNavContainer>
  )
}

ProfileInfoStep.shouldShow = async ({showProfileStep}: RequestToJoinConditions) => showProfileStep
