import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {GandroContainer} from '@/ui/flow/GandroContainer'
import {GandroStep} from '@/ui/flow/GandroStep'
import {useKeepScreenOpen} from '@/ui/forms/unsavedForms'
import {NewGroupCreated} from './NewGroupCreated'
import {NewGroupFlowContextProvider, useNewGroupFlowState} from './NewGroupFlowContext'
import {NewGroupFlowSteps as Steps} from './NewGroupFlowSteps'
import {NewGroupContactsPermissions} from './steps/NewGroupContactsPermissions'
import {NewGroupEditProfile} from './steps/NewGroupEditProfile'
import {NewGroupEducation} from './steps/NewGroupEducation'
import {NewGroupForm} from './steps/NewGroupForm'
import {NewGroupInvite} from './steps/NewGroupInvite'
import {NewGroupPaymentSurvey} from './steps/NewGroupPaymentSurvey'
import {NewGroupPhoto} from './steps/NewGroupPhoto'

/** `context` names the screen that opened the flow. */
export function NewGroupFlow({context}: {context?: string}) {
  const logger = useLoggingService()
  useEffect(() => logger.logEvent(AnalyticsEvent.NEW_GROUP_START), [logger])
  return (
    <NewGroupFlowContextProvider>
      <NewGroupSteps hasSeenIntroduction={context === 'welcome'} />
    </NewGroupFlowContextProvider>
  )
}

function NewGroupSteps({hasSeenIntroduction}: {hasSeenIntroduction: boolean}) {
  const navigation = useZorviNavigation()
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const [state] = useNewGroupFlowState()
  const [isCreated, setIsCreated] = useState(false)
  // Prevents automatic navigation, such as to an invitation, which would restart the flow.
  useKeepScreenOpen(!isCreated)
  if (isCreated) return <NewGroupCreated />

  const leave = (isCompleted: boolean) => {
    if (isCompleted) return
    if (isSignedIn) navigation.openDrawer()
    else navigation.goBack()
  }

  return (
    <GandroContainer
      context="newGroupFlow"
      contextData={state}
      dismissBehavior={{resetFlow: false}}
      onComplete={() => setIsCreated(true)}
      onDismiss={leave}
    >
      {/* The introduction has already described what a group offers. */}
      {!hasSeenIntroduction && (
        <GandroStep component={NewGroupEducation} screenName={Steps.EDUCATION} />
      )}
      <GandroStep component={NewGroupEditProfile} screenName={Steps.EDIT_PROFILE} />
      <GandroStep component={NewGroupForm} screenName={Steps.GROUP_NAME} />
      <GandroStep component={NewGroupPhoto} screenName={Steps.GROUP_PHOTO} />
      <GandroStep component={NewGroupContactsPermissions} screenName={Steps.CONTACTS_PERMISSIONS} />
      <GandroStep component={NewGroupInvite} screenName={Steps.INVITE} />
      <GandroStep component={NewGroupPaymentSurvey} screenName={Steps.PAYMENTS_SURVEY} />
    </GandroContainer>
  )
}
