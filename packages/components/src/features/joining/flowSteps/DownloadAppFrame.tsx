import {type ComponentType, useContext} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import type {FramedStepProps} from '@/ui/flow/StepFrame'
import {DownloadZorviApp} from './DownloadZorviApp'
import {useAppDownloadLinkGenerator} from './useAppDownloadLinkGenerator'

type DownloadAppFrameProps = Pick<
  FramedStepProps,
  'backDisabled' | 'screen' | 'testIdNext' | 'testIdSkip'
> & {
  /** The layout of the flow's steps. */
  Frame: ComponentType<FramedStepProps>
  /** The flow's name in analytics events. */
  context: string
  /** Completes the flow when the app store opens, so that users who don't come back lose nothing. */
  completesOnInstall?: boolean
  /** The path that the app opens after its installation. */
  locationPath: string
}

/** A step, for use in any flow, that offers the app to users of the web app. */
export function DownloadAppFrame({
  Frame,
  completesOnInstall = false,
  context,
  locationPath,
  ...frameProps
}: DownloadAppFrameProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const {busy, onInstallPress} = useAppDownloadLinkGenerator({
    context,
    enabled: true,
    locationPath,
  })
  return (
    <Frame
      {...frameProps}
      busy={busy}
      buttonLabel={t('installApps:getZorviApp')}
      onNext={() => {
        onInstallPress()
        if (completesOnInstall) void onNext()
      }}
      onSkip={() => {
        logger.logEvent(AnalyticsEvent.InstallZorvi_Skip, {context})
        void onNext()
      }}
    >
      <DownloadZorviApp />
    </Frame>
  )
}
