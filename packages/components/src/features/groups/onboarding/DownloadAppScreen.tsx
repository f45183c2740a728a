import {useContext} from 'react'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {DownloadZorviApp, useAppDownloadLinkGenerator} from '../../standIns/getTheApp'
import {CommunityContext} from '../CommunityContext'
import type {NewMemberOnboardingData} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'

const context = 'onboarding'

export function DownloadAppScreen() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {communityId} = useContext(CommunityContext)
  const {onNext} = useContext(GandroContext)
  const {busy, onInstallPress} = useAppDownloadLinkGenerator({
    context,
    enabled: true,
    locationPath: `/members/${communityId}`,
  })
  return (
    <OnboardingNavContainer
      busy={busy}
      buttonLabel={t('installApps:getZorviApp')}
      onNext={onInstallPress}
      onSkip={() => {
        logger.logEvent(AnalyticsEvent.InstallZorvi_Skip, {context})
        void onNext()
      }}
      screen={NewMemberOnboardingStep.DOWNLOAD_APP}
      testIdNext={TestId.NewMember_DownloadApp_Next}
      testIdSkip={TestId.NewMember_DownloadApp_Skip}
    >
      <DownloadZorviApp />
    </OnboardingNavContainer>
  )
}

DownloadAppScreen.shouldShow = async ({showDownloadAppScreen}: NewMemberOnboardingData) =>
  showDownloadAppScreen
