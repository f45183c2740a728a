import {createAction} from '@reduxjs/toolkit'
import type {UserSettingsRecord} from '@/model/auth/settings/userSettingsRecord'
import type {
  CommunityAlumniRecord,
  CommunityDeletionRecord,
  CommunityMemberRecord,
  CommunityMembers,
  CommunityProspectRecord,
  CommunityRecord,
  IcebreakerResponses,
  IcebreakerSpec,
  MailchimpSettingsRecord,
  MemberMetrics,
} from './communityRecords'
import type {MarketplaceCommunityRecord, MarketplaceRecord} from './networks/marketplaceRecords'
import type {CommunityProfileRecord} from './profile/communityProfileRecord'

type OfCommunity<Fields = unknown> = Fields & {communityId: string}
type OfMember = OfCommunity<{member: CommunityMemberRecord; userId: string}>

/** The payload is the group's id, or '' for none. */
export const ActiveCommunityChanged = createAction<string>('communities/ActiveCommunityChanged')

/** The signed-in user has joined a group. */
export const UserJoinedCommunity = createAction<OfMember>('communities/UserJoinedCommunity')

/** The signed-in user has left a group. */
export const UserLeftCommunity = createAction<
  OfCommunity<{promptForFeedback: boolean; userId: string}>
>('communities/UserLeftCommunity')

/** The signed-in user was removed from a group, or has left it on another device. */
export const GroupLost = createAction<OfCommunity>('communities/GroupLost')

/** The signed-in user has created a group. */
export const CommunityCreated = createAction<OfCommunity<{community: CommunityRecord}>>(
  'communities/CommunityCreated',
)

export const CommunityUpdated = createAction<OfCommunity<{community: CommunityRecord}>>(
  'communities/CommunityUpdated',
)

/** Removes the groups that the user settings no longer list. */
export const CompactCommunities = createAction<UserSettingsRecord>('communities/CompactCommunities')

/**
 * Members from one of the group's member lists. The next load starts at the latest of them, so don't
 * dispatch this action for members from other sources.
 */
export const CommunityMembersLoaded = createAction<
  OfCommunity<{fromHiddenMembers?: boolean; members: CommunityMembers}>
>('communities/CommunityMembersLoaded')

export const OneCommunityMemberUpdated = createAction<OfMember>(
  'communities/OneCommunityMemberUpdated',
)

/**
 * How often members have attended and hosted. The back end stores it separately, because not everybody may
 * read it.
 */
export const MemberMetricsLoaded = createAction<
  OfCommunity<{
    /** Whether the counts of all members are included. */
    isComplete?: boolean
    metrics: Record<string, MemberMetrics>
  }>
>('communities/MemberMetricsLoaded')

export const CommunityMembersRemoved = createAction<OfCommunity<{userIds: readonly string[]}>>(
  'communities/CommunityMembersRemoved',
)

export const OneCommunityMemberRemoved = createAction<OfCommunity<{userId: string}>>(
  'communities/OneCommunityMemberRemoved',
)

/** The join requests, by user id. */
export const CommunityProspectsLoaded = createAction<
  OfCommunity<{prospects: Record<string, CommunityProspectRecord>}>
>('communities/CommunityProspectsLoaded')

export const CommunityAlumniLoaded = createAction<
  OfCommunity<{alumni: Record<string, CommunityAlumniRecord>}>
>('communities/CommunityAlumniLoaded')

/** The groups with which this one has co-hosted events. */
export const CommunityCollabSettingsLoaded = createAction<
  OfCommunity<{collabSettings: Record<string, unknown>}>
>('communities/CommunityCollabSettingsLoaded')

/** Null if the group has none. */
export const MailchimpSettingsLoaded = createAction<
  OfCommunity<{settings: MailchimpSettingsRecord | null}>
>('communities/MailchimpSettingsLoaded')

/** The payload is the id of the group whose paid membership the user has canceled. */
export const UserCanceledMembership = createAction<string>('communities/UserCanceledMembership')

export const GroupFeedbackModalDismissed = createAction('communities/GroupFeedbackModalDismissed')

/** What the user has entered so far for a new group. */
export const PendingCreateCommunity = createAction<Record<string, unknown> | null>(
  'communities/PendingCreateCommunity',
)

/** The device loads the group's deletions from this time on. */
export const CommunityDeletionsFollowed = createAction<OfCommunity<{timestamp: number}>>(
  'communities/CommunityDeletionsFollowed',
)

/** Deletions, oldest first. Each slice removes its own data. */
export const CommunityScopedDeletionsLoaded = createAction<
  OfCommunity<{deletions: Record<string, CommunityDeletionRecord>}>
>('CommunityScopedDeletionsLoaded')

export const CommunityProfileLoaded = createAction<OfCommunity<{profile: CommunityProfileRecord}>>(
  'communityProfiles/CommunityProfileLoaded',
)

/** Updates only the given fields. */
export const CommunityProfileUpdated = createAction<OfCommunity<{profile: CommunityProfileRecord}>>(
  'communityProfiles/CommunityProfileUpdated',
)

export const CommunityProfileRemoved = createAction<OfCommunity>(
  'communityProfiles/CommunityProfileRemoved',
)

/** All marketplaces, by id. */
export const MarketplacesLoaded = createAction<Record<string, MarketplaceRecord>>(
  'marketplaces/MarketplacesLoaded',
)

export const MarketplaceCommunityLoaded = createAction<
  OfCommunity<{community: MarketplaceCommunityRecord; marketplaceId: string}>
>('marketplaces/MarketplaceCommunityLoaded')

/** The keys are the ids of all marketplaces that the user belongs to. */
export const MarketplaceMembershipsUpdated = createAction<Record<string, unknown>>(
  'marketplaces/MarketplaceMembershipsUpdated',
)

export const CommunityJoinRequestUpdated = createAction<Record<string, unknown> | null>(
  'marketplaces/CommunityJoinRequestUpdated',
)

/** The questions that a group asks its members, by field id. */
export const IcebreakerSpecsChanged = createAction<
  OfCommunity<{spec: Record<string, IcebreakerSpec>}>
>('settings/IcebreakerSpecsChanged')

/** The answers of all members, by user id. */
export const IcebreakerResponsesChanged = createAction<
  OfCommunity<{responses: Record<string, IcebreakerResponses>}>
>('settings/IcebreakerResponsesChanged')

export const OneMemberIcebreakerResponsesChanged = createAction<
  OfCommunity<{responses: IcebreakerResponses; userId: string}>
>('settings/OneMemberIcebreakerResponsesChanged')

/** The signed-in user is typing an answer. */
export const IcebreakerDraftChanged = createAction<OfCommunity<{fieldId: string; value: string}>>(
  'settings/IcebreakerDraftChanged',
)

export const ClearIcebreakerDrafts = createAction('settings/ClearIcebreakerDrafts')

/** The payload is the id of the group whose page has opened. */
export const GroupPageVisited = createAction<string>('groupDiscovery/GroupPageVisited')

/** The page on top has closed. */
export const GroupPageLeft = createAction('groupDiscovery/GroupPageLeft')

export const GroupInviteLinkOpened = createAction<OfCommunity<{email?: string; fullName?: string}>>(
  'search/GroupInviteLinkOpened',
)

/** The payload is the id of a group that the user no longer wants to join. */
export const ProspectiveGroupRemoved = createAction<string>('search/ProspectiveGroupRemoved')

export const ShopsActions = {
  UpdateShopPresentation: createAction<{
    presentation?: Record<string, unknown> | null
    shopId: string
  }>('shops/UpdateShopPresentation'),
}
