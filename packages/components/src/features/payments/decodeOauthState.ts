import type {LoggingService} from '../analytics/LoggingService'

export type OAuthMetadata = {communityId?: string; eventId?: string; type?: string}

export type DecodedOAuthState = {
  build: string
  communityId: string
  /** What the person was doing when the payout account was asked for. */
  metadata?: OAuthMetadata
  platform: string
  secret: string
}

const decodeMetadata = (text: string): OAuthMetadata => {
  const bytes = Array.from(atob(text), byte => byte.charCodeAt(0).toString(16).padStart(2, '0'))
  return JSON.parse(decodeURIComponent(bytes.map(byte => `%${byte}`).join('')))
}

/** Reads the text that travels to the payment provider and back. */
export const decodeOauthState = ({
  logger,
  state,
}: {
  logger?: Pick<LoggingService, 'logError'>
  state: string
}): DecodedOAuthState => {
  const [build = '', communityId = '', secret = '', platform = '', metadataText] = state.split(':')
  const decoded = {build, communityId, platform, secret}
  if (!metadataText) return decoded
  try {
    return {...decoded, metadata: decodeMetadata(metadataText)}
  } catch (error) {
    const withoutSecret = [build, communityId, '', platform, metadataText].join(':')
    logger?.logError(error, 'failed to parse oauth metadata', {state: withoutSecret})
    return decoded
  }
}
