/*
 * Turns the decoded state of a payout connection into the path of the event draft to resume, or
 * undefined if there is nothing to open.
 */
import type {LoggingService} from '@/model/analytics/LoggingService'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import type {DecodedOAuthState} from '@/model/payments/decodeOauthState'

/** Where to continue after connecting a payout account. */
export const resolveOAuthSuccessDirective = ({
  logger,
  state,
}: {
  logger: Pick<LoggingService, 'logError'>
  state?: DecodedOAuthState
}): {redirectTo: string} | undefined => {
  const {metadata} = state ?? {}
  // Missing metadata ends quietly; only metadata that can't be handled is logged below.
  if (!metadata) return undefined
  if (metadata.type === 'resume-draft' && metadata.eventId) {
    return {redirectTo: ZorviLinks.Event_Details(metadata.communityId, metadata.eventId)}
  }
  // Also reached by a resume-draft without an event id.
  logger.logError(
    new Error('Unhandled oauth return payload'),
    'unable to process oauth return payload',
    {metadataType: metadata.type ?? ''},
  )
  return undefined
}
