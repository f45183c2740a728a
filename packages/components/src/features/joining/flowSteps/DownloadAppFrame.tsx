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
  /** The frame of the flow's steps. */
  Frame: ComponentType<FramedStepProps>
  /** Names the flow in events. */
  context: string
  /** What the app opens once it is there. */
  locationPath: string
}

/** The step of any flow that offers the app to whoever comes without it. */
export function DownloadAppFrame({
  Frame,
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
      onNext={onInstallPress}
      onSkip={() => {
        logger.logEvent(AnalyticsEvent.InstallZorvi_Skip, {context})
        void onNext()
      }}
    >
      <DownloadZorviApp />
    </Frame>
  )
}
