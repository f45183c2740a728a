import {useContext} from 'react'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {TestId} from '../../../ui/testIds/TestId'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {DownloadZorviApp, useAppDownloadLinkGenerator} from '../../standIns/getTheApp'
import {CommunityContext} from '../CommunityContext'
import {type RequestToJoinConditions, RequestToJoinFlowSteps} from './RequestToJoinFlowContext'
import {RequestToJoinNavContainer} from './RequestToJoinNavContainer'

const context = 'requestToJoinFlow'

export function DownloadAppStep() {
  const logger = useLoggingService()
  const {communityId} = useContext(CommunityContext)
  const {onDismiss, onNext} = useContext(GandroContext)
  const {busy, onInstallPress} = useAppDownloadLinkGenerator({
    context,
    enabled: true,
    locationPath: `/members/${communityId}`,
  })
  return (
    <RequestToJoinNavContainer
      busy={busy}
      navButton="getZorviApp"
      onDismiss={onDismiss}
      onNext={onInstallPress}
      onSkip={() => {
        logger.logEvent(AnalyticsEvent.InstallZorvi_Skip, {context})
        void onNext()
      }}
      screen={RequestToJoinFlowSteps.DOWNLOAD_APP}
      testIdNext={TestId.Discovery_DownloadApp_Step}
      testIdSkip={TestId.Discovery_DownloadApp_Skip}
    >
      <DownloadZorviApp />
    </RequestToJoinNavContainer>
  )
}

DownloadAppStep.shouldShow = async ({showDownloadApp}: RequestToJoinConditions) => showDownloadApp
