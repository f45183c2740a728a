import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {decodeMetadata, type OAuthMetadata} from './oauthMetadata'

export type DecodedOAuthState = {
  build: string
  communityId: string
  /** What the person was doing when the payout account was asked for. */
  metadata?: OAuthMetadata
  platform: string
  secret: string
}

/** The third part; analytics and error logs never see it. */
const withoutSecret = (state: string) =>
  state
    .split(':')
    .map((part, index) => (index === 2 ? '' : part))
    .join(':')

const readMetadata = (text: string, onError: (error: unknown) => void) => {
  try {
    return text ? decodeMetadata<OAuthMetadata>(text) : undefined
  } catch (error) {
    onError(error)
    return undefined
  }
}

/** Reads the text that travels to the payment provider and back. */
export const decodeOauthState = ({
  logger,
  state,
}: {
  logger?: Pick<LoggingService, 'logError' | 'logEvent'>
  state: string
}): DecodedOAuthState => {
  const [build = '', communityId = '', secret = '', platform = '', text = ''] = state.split(':')
  const encodedState = withoutSecret(state)
  const metadata = readMetadata(text, error =>
    logger?.logError(error, 'failed to parse oauth metadata', {state: encodedState}),
  )
  const decoded = {build, communityId, ...(metadata && {metadata}), platform}
  logger?.logEvent(AnalyticsEvent.StripeOauth_DecodedOAuthSuccessDirective, {
    decodedState: JSON.stringify(decoded),
    encodedState,
  })
  return {...decoded, secret}
}
