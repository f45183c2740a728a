import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {CommunityProfileRecord} from './communityProfileRecord'

/** Fails at once where a database write would wait for the connection. Answers whether a link is free. */
export const saveCommunityProfile = async (
  communityId: string,
  communityProfile: CommunityProfileRecord,
  logger: LoggingService,
) => {
  const {data} = await FirebaseFunctionsCallable<{statusCode?: string} | null>({
    logger,
    name: 'community-updateCommunityProfile',
    payload: {communityId, communityProfile},
  })
  return {isLinkTaken: data?.statusCode === 'vanity-url-already-exists'}
}
