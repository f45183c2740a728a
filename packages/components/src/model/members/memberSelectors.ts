import {createSelector} from '@reduxjs/toolkit'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {HasProfilePhoto} from '@/model/auth/profiles/userProfilePhotos'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import {
  selectActiveUserProfile,
  selectUserProfiles,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityAlumni,
  selectCommunityMembers,
  selectCommunityMembersForCommunityId,
  selectCommunityMetadata,
  selectCommunityProspects,
} from '@/model/groups/communitiesSelectors'
import type {
  CommunityAlumniRecord,
  CommunityMemberRecord,
  CommunityMembers,
  CommunityProspectRecord,
} from '@/model/groups/communityRecords'
import {lapsedStatuses, PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {
  selectActiveGroupAllMembershipStatus,
  selectStripeMembershipPlanRequests,
} from '@/model/payments/stripeSelectors'
import {emptyRecord} from '@/model/store/emptyRecord'
import {selectIsZorviAdmin, type UiRootState} from '@/model/store/uiSelectors'
import {
  type IcebreakersRootState,
  selectAllIcebreakerSpecs,
  selectOneMemberIcebreakerResponses,
} from './icebreakerSelectors'
import {createIncrementalSort, SortByLastUpdateTime, SortCommunityMembers} from './memberOrder'
import {
  filterToActiveMembers,
  filterToHiddenMembers,
  isCommunityAdmin,
  sortProspects,
  getStartOfRecentWeek,
} from './memberRules'

/** The slices that most of these selectors read. */
export type MembersRootState = AuthRootState & Pick<CommunitiesRootState, 'communities'>

const noMember: CommunityMemberRecord = emptyRecord
const noProfile: UserProfileRecord = emptyRecord

const selectAllActiveCommunityMembers = (state: MembersRootState) =>
  selectCommunityMembersForCommunityId(state, selectActiveCommunityId(state))

export const selectActiveCommunityMembers = createSelector(
  [selectAllActiveCommunityMembers, selectActiveUserId],
  filterToActiveMembers,
)
export const selectCommunityMembersByCommunityId = createSelector(
  [
    (state: MembersRootState, communityId: string) =>
      selectCommunityMembersForCommunityId(state, communityId),
    selectActiveUserId,
  ],
  filterToActiveMembers,
)

// Reads the user's own record directly, which is faster than filtering all members.
export const selectActiveCommunityMember = (
  state: MembersRootState,
): CommunityMemberRecord | null =>
  selectAllActiveCommunityMembers(state)[selectActiveUserId(state)] ?? null
export const selectActiveUserIsAdminInCommunityId = (
  state: MembersRootState & UiRootState,
  communityId: string,
) =>
  isCommunityAdmin(
    selectCommunityMembersForCommunityId(state, communityId),
    selectActiveUserId(state),
    selectIsZorviAdmin(state),
  )
export const selectActiveUserIsAdminInActiveCommunity = (state: MembersRootState & UiRootState) =>
  selectActiveUserIsAdminInCommunityId(state, selectActiveCommunityId(state))
export const selectActiveUserIsAmbassadorInActiveCommunity = (state: MembersRootState) =>
  selectActiveCommunityMember(state)?.ambassadorStatus === 'active'
/** Whether the user was asked to be an ambassador and hasn't answered yet. */
export const ShowAmbassadorAssistantSelector = (state: MembersRootState) =>
  selectActiveCommunityMember(state)?.ambassadorStatus === 'pending'

export const selectCurrentCommunityMember = (state: MembersRootState, userId: string) =>
  selectActiveCommunityMembers(state)[userId] ?? noMember
/** @public */
export const selectIsUserACommunityAdmin = (state: MembersRootState, userId: string) =>
  selectCurrentCommunityMember(state, userId).isLead ?? false

export const selectActiveCommunityHiddenMembers = createSelector(
  [selectAllActiveCommunityMembers, selectActiveUserIsAdminInActiveCommunity],
  filterToHiddenMembers,
)
/** @public */
export const selectCommunityHiddenMembersByCommunityId = createSelector(
  [
    (state: MembersRootState & UiRootState, communityId: string) =>
      selectCommunityMembersForCommunityId(state, communityId),
    selectActiveUserIsAdminInActiveCommunity,
  ],
  filterToHiddenMembers,
)

/** @public */
export const selectActiveCommunityUserProfiles = createSelector(
  [selectActiveCommunityMembers, selectUserProfiles],
  (members, profiles): Record<string, UserProfileRecord> =>
    Object.fromEntries(Object.keys(members).map(userId => [userId, profiles[userId] ?? noProfile])),
)

const sortMembers = createIncrementalSort(SortCommunityMembers)

export const selectActiveCommunityMembers_AllSorted = createSelector(
  [selectActiveCommunityMembers, selectActiveCommunityHiddenMembers],
  (visible, hidden) =>
    // The user's own record is in both if they are a hidden admin.
    sortMembers(Object.values({...visible, ...hidden})),
)

/** @public */
export const selectSupportCommunityMembers = createSelector(
  [selectCommunityMembers, selectCommunityMetadata],
  (members, communities): CommunityMembers => {
    const support = Object.entries(communities).find(([, {type}]) => type === 'support')
    return (support && members[support[0]]) ?? emptyRecord
  },
)

export const selectRecentlyJoinedMembers = createSelector(
  [selectActiveCommunityMembers, () => getStartOfRecentWeek()],
  (members, start) =>
    Object.values(members)
      .filter(({joinTimestamp = 0}) => joinTimestamp > start)
      .sort(SortByLastUpdateTime),
)
export const selectRecentlyJoinedUserIds = createSelector(selectRecentlyJoinedMembers, members =>
  members.map(({id = ''}) => id),
)
export const selectRecentlyUpdatedMemberIds = createSelector(
  [selectActiveCommunityMembers, selectRecentlyJoinedUserIds, () => getStartOfRecentWeek()],
  (members, joinedIds, start) => {
    const joined = new Set(joinedIds)
    return Object.values(members)
      .filter(
        ({id = '', profileUpdatedTimestamp = 0}) =>
          profileUpdatedTimestamp > start && !joined.has(id),
      )
      .sort(SortByLastUpdateTime)
      .map(({id = ''}) => id)
  },
)

/** @public */
export const selectActiveGroupAdmins = createSelector(selectActiveCommunityMembers, members =>
  Object.values(members).filter(({isLead}) => isLead),
)

// Former admins and reps still have the last requests on their device.
const selectActiveProspects = (
  state: MembersRootState & UiRootState,
): Record<string, CommunityProspectRecord> =>
  ((selectActiveUserIsAdminInActiveCommunity(state) ||
    selectActiveUserIsAmbassadorInActiveCommunity(state)) &&
    selectCommunityProspects(state)[selectActiveCommunityId(state)]) ||
  emptyRecord
export const selectActiveCommunityProspects = createSelector(selectActiveProspects, prospects =>
  sortProspects(Object.values(prospects)),
)
export const selectActiveCommunityProspectsUserIds = createSelector(
  selectActiveCommunityProspects,
  prospects =>
    prospects
      .filter(({status}) => status !== 'approved')
      .flatMap(({prospectiveUserId}) => prospectiveUserId || []),
)

export const selectActiveCommunityMembershipPlanRequestUserIds = createSelector(
  [
    selectActiveCommunityId,
    selectAllActiveCommunityMembers,
    selectStripeMembershipPlanRequests,
    selectActiveUserIsAdminInActiveCommunity,
  ],
  (communityId, members, requests, isAdmin) =>
    Object.keys((isAdmin && requests[communityId]) || emptyRecord).filter(
      userId => members[userId],
    ),
)

const endedMemberships = [...lapsedStatuses, PaidMembershipStatus.CANCELED_USER]

/** Former members, and members whose paid membership has ended. @public */
export const selectActiveCommunityAlumni = createSelector(
  [selectActiveCommunityId, selectCommunityAlumni, selectActiveGroupAllMembershipStatus],
  (communityId, alumni, statuses): Record<string, CommunityAlumniRecord> => ({
    ...alumni[communityId],
    ...Object.fromEntries(
      Object.entries(statuses)
        .filter(([, {status = ''}]) => endedMemberships.includes(status))
        .map(([userId, {timestampLastUpdate}]) => [
          userId,
          {timestampCreation: timestampLastUpdate},
        ]),
    ),
  }),
)

/** The percentage of profile fields and group questions that the user has filled in. */
export const selectUserProfileCompletionPercentage = (
  state: CommunitiesRootState & IcebreakersRootState & MembersRootState & UserProfilesRootState,
) => {
  const communityId = selectActiveCommunityId(state)
  const member = selectActiveCommunityMember(state)
  const profile = selectActiveUserProfile(state)
  const responses = selectOneMemberIcebreakerResponses(
    state,
    communityId,
    selectActiveUserId(state),
  )
  const fieldIds = Object.entries(selectAllIcebreakerSpecs(state)[communityId] ?? emptyRecord)
    .filter(([, {deleted}]) => !deleted)
    .map(([fieldId]) => fieldId)
  const items = [
    profile.firstName,
    profile.lastName,
    profile.bio,
    profile.goals,
    HasProfilePhoto(profile),
    member?.memberSinceMonth && member.memberSinceYear,
    ...fieldIds.map(fieldId => responses[fieldId]),
  ]
  return Math.round((100 * items.filter(Boolean).length) / items.length)
}
