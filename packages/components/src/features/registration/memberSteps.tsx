import {useContext, useState} from 'react'
import {View} from 'react-native'
import {useSelector} from 'react-redux'
import {EditUserProfile} from '@/features/account/editProfile/EditUserProfile'
import {Waiver, WaiverConsent, WaiverErrorAlert} from '@/features/content/waivers/Waiver'
import {useWaiver, WaiverUiState} from '@/features/content/waivers/WaiverContext'
import {DownloadAppFrame} from '@/features/joining/flowSteps/DownloadAppFrame'
import {PrivateInfoFrame} from '@/features/joining/flowSteps/PrivateInfoFrame'
import {EditUserProfileMode, EditUserProfileState} from '@/model/account/editUserProfileState'
import {selectUserSettingsFetched} from '@/model/auth/settings/userSettingsSelectors'
import {RsvpStatus} from '@/model/events/eventRecords'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {hasGuestList, isPaymentDue} from '@/model/registration/registrationRules'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import type {GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {StepIntro} from '@/ui/flow/StepIntro'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type RegistrationFlowState, useRegistrationFlow} from './RegistrationFlowContext'
import {RegistrationNavContainer} from './RegistrationNavContainer'

/** Steps for requirements of the group or the app, which don't depend on the event. */

const context = 'eventRegistrationFlow'

const takesPart = ({pendingNewRsvpState}: RegistrationFlowState) =>
  pendingNewRsvpState !== RsvpStatus.NOT_GOING

export function PrivateInfoStep({screenName}: GandroStepComponentProps) {
  const {state} = useRegistrationFlow()
  const {t} = useTranslation()
  const hasQuestion =
    state.pendingNewRsvpState === RsvpStatus.GOING && !!state.event.attendeeQuestions
  const hasNextStep =
    state.requiresWaiver ||
    hasGuestList(state) ||
    isPaymentDue(state) ||
    hasQuestion ||
    state.showDownloadApp
  return (
    <PrivateInfoFrame
      Frame={RegistrationNavContainer}
      buttonLabel={t(hasNextStep ? 'shared:continue' : 'shared:confirm')}
      context={context}
      screen={screenName}
    />
  )
}
PrivateInfoStep.shouldShow = async (state: RegistrationFlowState) =>
  state.requiresPrivateInfo && takesPart(state)

export function WaiverStep({screenName}: GandroStepComponentProps) {
  const {onNext} = useContext(GandroContext)
  const {consent, document, setUiState, sign, uiState} = useWaiver()
  const signAndContinue = async () => {
    if (!(await sign())) return
    await onNext()
    // The user may go back to this step, and signing leaves it busy.
    setUiState(WaiverUiState.IDLE)
  }
  return (
    <RegistrationNavContainer
      bottomElement={<WaiverConsent />}
      busy={uiState === WaiverUiState.SAVING_CONSENT}
      disabled={!consent || !document}
      onNext={() => void signAndContinue()}
      screen={screenName}
      testIdNext={TestId.EventRegistration_Waiver_Next}
    >
      <Waiver context="eventRegistrationFlow" />
      <WaiverErrorAlert />
    </RegistrationNavContainer>
  )
}
WaiverStep.shouldShow = async (state: RegistrationFlowState) =>
  state.requiresWaiver && takesPart(state)

export function ProfileStep({screenName}: GandroStepComponentProps) {
  const {onNext} = useContext(GandroContext)
  const {communityId, communityProfile} = useContext(CommunityContext)
  const hasSettings = useSelector(selectUserSettingsFetched)
  const {event} = useRegistrationFlow().state
  const {t} = useTranslation()
  const [state, setState] = useState<EditUserProfileState>(EditUserProfileState.EMPTY)
  return (
    <RegistrationNavContainer
      // Prevents going back to the payment.
      backDisabled={IsPaidEvent(event)}
      busy={state === EditUserProfileState.SUBMIT_START}
      disabled={!hasSettings}
      onNext={() => setState(EditUserProfileState.SUBMIT_START)}
      screen={screenName}
      testIdNext={TestId.EventRegistration_Profile_Next}
    >
      <StepIntro title={t('newMemberOnboardings:startWithYou')}>
        {communityProfile && (
          <TranslatedMarkup
            components={{bold: <ZorviTypography variant="body1-semibold" />}}
            i18nKey="newMemberOnboardings:startWithYouBody"
            values={{communityName: communityProfile.communityName ?? ''}}
          />
        )}
      </StepIntro>
      <View style={{paddingTop: StyleConstants.SPACING}}>
        <EditUserProfile
          communityId={communityId}
          hideLongFormFields
          mode={EditUserProfileMode.REGISTRATION}
          onComplete={() => onNext()}
          setState={setState}
          state={state}
        />
      </View>
    </RegistrationNavContainer>
  )
}
ProfileStep.shouldShow = async ({showProfileStep}: RegistrationFlowState) => showProfileStep

export function DownloadAppStep({screenName}: GandroStepComponentProps) {
  const {communityId, eventId = ''} = useRegistrationFlow().state.event
  return (
    <DownloadAppFrame
      Frame={RegistrationNavContainer}
      backDisabled
      context={context}
      locationPath={eventId && ZorviLinks.Event_Details(communityId, eventId)}
      screen={screenName}
      testIdNext={TestId.DownloadApp_Step}
      testIdSkip={TestId.DownloadApp_Skip}
    />
  )
}
DownloadAppStep.shouldShow = async ({showDownloadApp}: RegistrationFlowState) => showDownloadApp
