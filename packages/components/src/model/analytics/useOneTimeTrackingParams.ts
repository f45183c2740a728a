import {useEffect} from 'react'
import type {EventProperties} from './eventProperties'
import type {AmplitudeLogger} from './services/AmplitudeLogger'
import type {MixpanelLogger} from './services/MixpanelLogger'
import type {TrackingParams} from './useLoggingInputs'

/** Where the user first came from, as far as known. */
const firstSeenProperties = (params: TrackingParams): EventProperties =>
  Object.fromEntries(
    [
      ['firstSeenDemoSessionId', params.demoSessionId],
      ['firstSeenCampaign', params.utmCampaignFirstSeen],
      ['firstSeenContent', params.utmContentFirstSeen],
      ['firstSeenMedium', params.utmMediumFirstSeen],
      ['firstSeenSource', params.utmSourceFirstSeen],
      ['firstSeenTerm', params.utmTermFirstSeen],
      ['firstSeenOptimize', params.optimizeFirstSeen],
    ].filter(([, value]) => value),
  )

export const useOneTimeTrackingParams = ({
  authenticatedLogger,
  isSignedIn,
  isSignedOut,
  mixpanelLogger,
  trackingParams,
}: {
  authenticatedLogger: AmplitudeLogger
  isSignedIn: boolean
  isSignedOut: boolean
  mixpanelLogger: MixpanelLogger
  trackingParams: TrackingParams
}) => {
  useEffect(() => {
    const properties = firstSeenProperties(trackingParams)
    if (Object.keys(properties).length === 0) return
    if (isSignedOut) mixpanelLogger.setOneTimeUserProperties(properties)
    if (isSignedIn) authenticatedLogger.setOneTimeUserProperties(properties)
  }, [authenticatedLogger, isSignedIn, isSignedOut, mixpanelLogger, trackingParams])
}
