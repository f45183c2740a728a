import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {CommunityProfileRecord} from './communityProfileRecord'

/**
 * Fails at once where a database write would wait for the connection. Answers whether a link is free.
 * `asRead`: what others may have changed meanwhile, as it was.
 */
export const saveCommunityProfile = async (
  communityId: string,
  communityProfile: CommunityProfileRecord,
  logger: LoggingService,
  asRead?: CommunityProfileRecord,
) => {
  const {data} = await FirebaseFunctionsCallable<{statusCode?: string} | null>({
    logger,
    name: 'community-updateCommunityProfile',
    payload: {asRead, communityId, communityProfile},
  })
  return {isLinkTaken: data?.statusCode === 'vanity-url-already-exists'}
}
