import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {useSelector} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {JoinTopNav} from '@/features/groups/JoinTopNav'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {GandroContainer} from '@/ui/flow/GandroContainer'
import {GandroStep} from '@/ui/flow/GandroStep'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {useIfStillOpen} from '@/ui/overlays/layers/sendingOverlay'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {DownloadAppStep} from './DownloadAppStep'
import {PrivateInfoStep} from './PrivateInfoStep'
import {ProfileInfoStep} from './ProfileInfoStep'
import {
  RequestToJoinFlowContext,
  RequestToJoinFlowContextProvider,
  RequestToJoinFlowSteps,
} from './RequestToJoinFlowContext'
import {RequestToJoinLoginForm} from './RequestToJoinLoginForm'

type RequestToJoinFlowProps = {
  /** May be called more than once when the flow closes. */
  onDismiss: () => void
  /** Called when all details that the request needs are there. */
  onSuccess: () => void
  visible: boolean
}

const flowName = 'RequestToJoinFlow'

/** Asks for the details that a request to join the current group needs. The caller sends the request. */
export function RequestToJoinFlow(props: RequestToJoinFlowProps) {
  const logger = useLoggingService()
  const {visible} = props
  useEffect(() => {
    if (visible) logger.logEvent(AnalyticsEvent.RequestToJoinFlow_Start)
  }, [logger, visible])
  return (
    <RequestToJoinFlowContextProvider>
      <InternalRequestToJoinFlow {...props} />
    </RequestToJoinFlowContextProvider>
  )
}

export function InternalRequestToJoinFlow({onDismiss, onSuccess, visible}: RequestToJoinFlowProps) {
  const {communityId} = useContext(CommunityContext)
  const isMember = useSelector(selectActiveUserCommunityIds).includes(communityId)
  // After signing in, the user may turn out to be a member.
  const isAlreadyMember = visible && isMember
  const close = useEffectEvent(() => onDismiss())
  useEffect(() => {
    if (isAlreadyMember) close()
  }, [isAlreadyMember])
  return (
    <NativeModal
      onDismiss={onDismiss}
      presentationStyle="fullScreen"
      visible={visible && !isMember}
    >
      <CommunityContextProvider communityId={communityId}>
        <RequestToJoinSteps onDismiss={onDismiss} onSuccess={onSuccess} />
      </CommunityContextProvider>
    </NativeModal>
  )
}

function RequestToJoinSteps({onDismiss, onSuccess}: Omit<RequestToJoinFlowProps, 'visible'>) {
  const conditions = useContext(RequestToJoinFlowContext)
  const {communityProfile} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  // The user id is set before signing in is complete, so the form reports when it is.
  const [isLoggedIn, setIsLoggedIn] = useState(userId !== '')
  // The system's back button closes the flow while its last request may still be running.
  const completeIfOpen = useIfStillOpen(() => {
    onSuccess()
    onDismiss()
  })
  if (!isLoggedIn) {
    return (
      <RequestToJoinLoginForm
        communityProfile={communityProfile}
        context={flowName}
        onDismiss={onDismiss}
        onLoggedIn={() => setIsLoggedIn(true)}
      />
    )
  }
  // The user's settings are loading. Without a connection this never ends, so the flow can be closed.
  if (!conditions.flowIsReady) {
    return (
      <>
        <JoinTopNav communityProfile={communityProfile} onDismiss={onDismiss} />
        <LoadingScreen />
      </>
    )
  }
  return (
    <GandroContainer
      context={flowName}
      contextData={conditions}
      onComplete={completeIfOpen}
      onDismiss={onDismiss}
    >
      <GandroStep component={PrivateInfoStep} screenName={RequestToJoinFlowSteps.PRIVATE_INFO} />
      <GandroStep component={ProfileInfoStep} screenName={RequestToJoinFlowSteps.PROFILE} />
      <GandroStep component={DownloadAppStep} screenName={RequestToJoinFlowSteps.DOWNLOAD_APP} />
    </GandroContainer>
  )
}
