import {createSelector} from '@reduxjs/toolkit'
import {PrimarySupportGroupId, SecondSupportGroupId} from '@/config/settings'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectProspectiveCommunityIdsSet,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {emptyRecord} from '@/model/store/emptyRecord'
import {sortByCharacters} from '@/translations/nameOrder'
import {NormalizeForSearch} from '@/translations/textHelpers'
import type {CommunitiesState} from './communitiesSlice'
import type {CommunityMemberRecord} from './communityRecords'
import type {GroupDiscoveryState} from './discovery/groupDiscoverySlice'
import type {CommunityProfileRecord} from './profile/communityProfileRecord'
import type {CommunityProfilesState} from './profile/communityProfilesSlice'

/** The slices that these selectors read. State persisted by an earlier version may lack any field. */
export type CommunitiesRootState = {
  communities: Partial<CommunitiesState>
  communityProfiles: Partial<CommunityProfilesState>
}
type Communities = Pick<CommunitiesRootState, 'communities'>
type Profiles = Pick<CommunitiesRootState, 'communityProfiles'>
export type GroupDiscoveryRootState = {groupDiscovery: Partial<GroupDiscoveryState>}

const noProfile: CommunityProfileRecord = emptyRecord
const noVisits: GroupDiscoveryState['discoveryStack'] = []

const supportCommunityIds = new Set(
  [PrimarySupportGroupId, SecondSupportGroupId, 'support'].filter(Boolean),
)

export const IsSupportCommunity = (communityId: string) => supportCommunityIds.has(communityId)

export const selectActiveCommunityId = ({communities}: Communities) =>
  communities.FIELD_ACTIVE_COMMUNITY_ID ?? ''
export const selectGroupFeedbackPromptCommunityId = ({communities}: Communities) =>
  communities.groupFeedbackPromptCommunityId ?? ''

// By group id.
export const selectCommunityMetadata = ({
  communities,
}: Communities): CommunitiesState['FIELD_COMMUNITIES'] =>
  communities.FIELD_COMMUNITIES ?? emptyRecord
export const selectCommunitySettings = ({
  communities,
}: Communities): CommunitiesState['FIELD_COMMUNITY_SETTINGS'] =>
  communities.FIELD_COMMUNITY_SETTINGS ?? emptyRecord
export const selectCommunityMembers = ({
  communities,
}: Communities): CommunitiesState['FIELD_COMMUNITY_MEMBERS'] =>
  communities.FIELD_COMMUNITY_MEMBERS ?? emptyRecord
export const selectCommunityProspects = ({
  communities,
}: Communities): CommunitiesState['FIELD_COMMUNITY_PROSPECTS'] =>
  communities.FIELD_COMMUNITY_PROSPECTS ?? emptyRecord
export const selectCommunityAlumni = ({
  communities,
}: Communities): CommunitiesState['communityAlumni'] => communities.communityAlumni ?? emptyRecord
export const selectCommunityCollabSettings = ({
  communities,
}: Communities): CommunitiesState['FIELD_COMMUNITY_COLLAB_SETTINGS'] =>
  communities.FIELD_COMMUNITY_COLLAB_SETTINGS ?? emptyRecord
export const selectAdminSettings = ({
  communities,
}: Communities): CommunitiesState['adminSettings'] => communities.adminSettings ?? emptyRecord
export const selectAllCommunityProfiles = ({
  communityProfiles,
}: Profiles): CommunityProfilesState['FIELD_COMMUNITY_PROFILES'] =>
  communityProfiles.FIELD_COMMUNITY_PROFILES ?? emptyRecord

/** The times from which the next load of each group's members, inactive members and deletions starts. */
export const selectCommunityMembersMaxUpdateTimestamp = ({
  communities,
}: Communities): CommunitiesState['communityMembersMaxUpdateTimestamp'] =>
  communities.communityMembersMaxUpdateTimestamp ?? emptyRecord
/** Whether the member list was ever loaded completely. */
export const selectHasCommunityMembers = (state: Communities, communityId: string) =>
  (selectCommunityMembersMaxUpdateTimestamp(state)[communityId] ?? 0) > 0
/** Whether the members' attendance counts were loaded. */
export const selectHasMemberMetrics = ({communities}: Communities, communityId: string) =>
  communities.groupsWithMetrics?.[communityId] === true
export const selectCommunityHiddenMembersMaxUpdateTimestamp = ({
  communities,
}: Communities): CommunitiesState['communityHiddenMembersMaxUpdateTimestamp'] =>
  communities.communityHiddenMembersMaxUpdateTimestamp ?? emptyRecord
export const selectCommunityLastDeletionTimestamp = ({
  communities,
}: Communities): CommunitiesState['lastDeletionTimestamp'] =>
  communities.lastDeletionTimestamp ?? emptyRecord

export const selectCommunityMembersForCommunityId = (
  state: Communities,
  communityId: string,
): CommunitiesState['FIELD_COMMUNITY_MEMBERS'][string] =>
  selectCommunityMembers(state)[communityId] ?? emptyRecord

/** Undefined if the user isn't a member or the record hasn't been loaded. */
export const selectCommunityMember = (
  state: Communities,
  communityId: string,
  userId: string,
): CommunityMemberRecord | undefined =>
  selectCommunityMembersForCommunityId(state, communityId)[userId]

export const selectActiveCommunity = (state: Communities) =>
  selectCommunityMetadata(state)[selectActiveCommunityId(state)]
export const selectActiveCommunitySettings = (state: Communities) =>
  selectCommunitySettings(state)[selectActiveCommunityId(state)]
/** @public */
export const selectActiveCommunityCollabSettings = (state: Communities) =>
  selectCommunityCollabSettings(state)[selectActiveCommunityId(state)]
export const selectActiveGroupAdminSettings = (
  state: Communities,
): CommunitiesState['adminSettings'][string] =>
  selectAdminSettings(state)[selectActiveCommunityId(state)] ?? emptyRecord
export const selectActiveCommunityProfile = (state: CommunitiesRootState) =>
  selectAllCommunityProfiles(state)[selectActiveCommunityId(state)] ?? noProfile
export const selectActiveCommunityIsSupportCommunity = (state: Communities) =>
  IsSupportCommunity(selectActiveCommunityId(state))
/** @public */
export const selectActiveUserIsCommunityOwner = (state: AuthRootState & Communities) => {
  const userId = selectActiveUserId(state)
  return userId !== '' && userId === selectActiveCommunity(state)?.ownerId
}

export const selectActiveUserCommunityNames = createSelector(selectCommunityMetadata, communities =>
  Object.values(communities).map(({name}) => name || 'unknown'),
)

/** Null until the user's groups were loaded in this session. */
export const selectActiveUserBelongsToSupportCommunity = createSelector(
  [selectCommunityMetadata, selectUserSettingsFetched],
  (communities, isFetched) =>
    isFetched ? Object.keys(communities).some(IsSupportCommunity) : null,
)

const nameOf = ({communityName}: CommunityProfileRecord) => NormalizeForSearch(communityName)

export const selectJoinedCommunityProfiles = createSelector(
  [selectAllCommunityProfiles, selectProspectiveCommunityIdsSet, selectCommunityMetadata],
  (profiles, prospectiveIds, communities) =>
    sortByCharacters(
      Object.values(profiles).filter(profile => {
        const communityId = profile?.communityId ?? ''
        return communityId in communities && !prospectiveIds.has(communityId)
      }),
      nameOf,
    ),
)

/** @public */
export const selectProspectiveCommunityProfiles = createSelector(
  [selectAllCommunityProfiles, selectProspectiveCommunityIdsSet],
  (profiles, prospectiveIds) =>
    sortByCharacters(
      Object.values(profiles).filter(profile => prospectiveIds.has(profile?.communityId ?? '')),
      nameOf,
    ),
)

/** The group whose discovery page is on top, if any. */
export const selectActiveDiscoveryGroup = (state: GroupDiscoveryRootState & Profiles) => {
  const [newest] = state.groupDiscovery.discoveryStack ?? noVisits
  return (newest && selectAllCommunityProfiles(state)[newest.communityId]) ?? null
}

/** The group that the user is viewing. */
export const selectActiveCombinedCommunityId = (
  state: CommunitiesRootState & GroupDiscoveryRootState,
) => selectActiveDiscoveryGroup(state)?.communityId || selectActiveCommunityId(state)
