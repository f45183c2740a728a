import type {CommunityProfileRecord} from './communityProfileRecord'

/** The fields that these selectors read; a stored state of an earlier version may lack any. */
export type CommunitiesRootState = {
  communities: {FIELD_ACTIVE_COMMUNITY_ID?: string}
  communityProfiles: {FIELD_COMMUNITY_PROFILES?: Record<string, CommunityProfileRecord>}
}

const noProfiles: Record<string, CommunityProfileRecord> = Object.freeze({})
const noProfile: CommunityProfileRecord = Object.freeze({})

export const selectActiveCommunityId = ({communities}: Pick<CommunitiesRootState, 'communities'>) =>
  communities.FIELD_ACTIVE_COMMUNITY_ID ?? ''

export const selectAllCommunityProfiles = ({
  communityProfiles,
}: Pick<CommunitiesRootState, 'communityProfiles'>) =>
  communityProfiles.FIELD_COMMUNITY_PROFILES ?? noProfiles

export const selectActiveCommunityProfile = (state: CommunitiesRootState) =>
  selectAllCommunityProfiles(state)[selectActiveCommunityId(state)] ?? noProfile

export const IsSupportCommunity = (communityId: string) => communityId === 'support'

export const selectActiveCommunityIsSupportCommunity = (
  state: Pick<CommunitiesRootState, 'communities'>,
) => IsSupportCommunity(selectActiveCommunityId(state))
