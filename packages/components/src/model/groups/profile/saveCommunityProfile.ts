import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {CommunityProfileRecord} from './communityProfileRecord'

/**
 * Saves the profile with a callable, which fails immediately while offline. `asRead` contains the base values
 * of fields that other admins may have changed. `isLinkTaken` is true if another group has the chosen link.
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
