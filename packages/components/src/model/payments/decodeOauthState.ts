import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {decodeMetadata, type OAuthMetadata} from './oauthMetadata'

export type DecodedOAuthState = {
  build: string
  communityId: string
  /** What the user was doing when they were asked to connect a payout account. */
  metadata?: OAuthMetadata
  platform: string
  secret: string
}

/** The secret is the third part. It must not appear in analytics or error logs. */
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

/** Parses the OAuth `state` parameter that the payment provider returns. */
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
