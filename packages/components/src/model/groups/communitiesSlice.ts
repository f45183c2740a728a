import {createReducer, isAnyOf, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {SignedOutAction, SigningOutAction} from '@/model/auth/authActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import type {
  CommunityAlumniRecord,
  CommunityMemberRecord,
  CommunityMembers,
  CommunityProspectRecord,
  CommunityRecord,
  CommunitySettings,
  MailchimpSettingsRecord,
  MemberMetrics,
} from './communityRecords'
import {
  ActiveCommunityChanged,
  CommunityAlumniLoaded,
  CommunityCollabSettingsLoaded,
  CommunityCreated,
  CommunityDeletionsFollowed,
  CommunityMembersLoaded,
  CommunityMembersRemoved,
  CommunityProspectsLoaded,
  CommunityScopedDeletionsLoaded,
  CommunityUpdated,
  CompactCommunities,
  GroupFeedbackModalDismissed,
  GroupLost,
  MailchimpSettingsLoaded,
  MemberMetricsLoaded,
  OneCommunityMemberRemoved,
  OneCommunityMemberUpdated,
  PendingCreateCommunity,
  UserCanceledMembership,
  UserJoinedCommunity,
  UserLeftCommunity,
} from './groupsActions'

/** All maps have group ids as their first key. */
export type CommunitiesState = {
  adminSettings: Record<string, {mailchimp?: MailchimpSettingsRecord | null}>
  communityAlumni: Record<string, Record<string, CommunityAlumniRecord>>
  /** The time from which the next load of the inactive members starts. */
  communityHiddenMembersMaxUpdateTimestamp: Record<string, number>
  /** Whether members that were stored with only an id have been removed. */
  communityMembersCleanedUp: boolean
  /** The time from which the next load of the active members starts. */
  communityMembersMaxUpdateTimestamp: Record<string, number>
  FIELD_ACTIVE_COMMUNITY_ID: string
  FIELD_COMMUNITIES: Record<string, CommunityRecord>
  FIELD_COMMUNITY_COLLAB_SETTINGS: Record<string, Record<string, unknown>>
  /** Active and inactive members. */
  FIELD_COMMUNITY_MEMBERS: Record<string, CommunityMembers>
  FIELD_COMMUNITY_PROSPECTS: Record<string, Record<string, CommunityProspectRecord>>
  FIELD_COMMUNITY_SETTINGS: Record<string, CommunitySettings>
  /** The groups whose attendance counts were loaded, even if all are zero. */
  groupsWithMetrics?: Record<string, true>
  /** The group that the user has left, for which the app asks for feedback. */
  groupFeedbackPromptCommunityId: string
  /** The time of the last deletion that was applied on this device. */
  lastDeletionTimestamp: Record<string, number>
  /** Attendance counts, which may be loaded before or after the member records that they complete. */
  memberMetrics?: Record<string, Record<string, MemberMetrics>>
  pendingCreateCommunity: Record<string, unknown> | null
}

const initialState: CommunitiesState = {
  adminSettings: {},
  communityAlumni: {},
  communityHiddenMembersMaxUpdateTimestamp: {},
  communityMembersCleanedUp: false,
  communityMembersMaxUpdateTimestamp: {},
  FIELD_ACTIVE_COMMUNITY_ID: '',
  FIELD_COMMUNITIES: {},
  FIELD_COMMUNITY_COLLAB_SETTINGS: {},
  FIELD_COMMUNITY_MEMBERS: {},
  FIELD_COMMUNITY_PROSPECTS: {},
  FIELD_COMMUNITY_SETTINGS: {},
  groupFeedbackPromptCommunityId: '',
  groupsWithMetrics: {},
  lastDeletionTimestamp: {},
  memberMetrics: {},
  pendingCreateCommunity: {},
}

const groupMaps = [
  'communityAlumni',
  'communityHiddenMembersMaxUpdateTimestamp',
  'communityMembersMaxUpdateTimestamp',
  'FIELD_COMMUNITIES',
  'FIELD_COMMUNITY_COLLAB_SETTINGS',
  'FIELD_COMMUNITY_MEMBERS',
  'FIELD_COMMUNITY_PROSPECTS',
  'FIELD_COMMUNITY_SETTINGS',
  'groupsWithMetrics',
  'lastDeletionTimestamp',
  'memberMetrics',
] as const

const removeGroup = (state: CommunitiesState, communityId: string) => {
  for (const field of groupMaps) delete state[field]?.[communityId]
}

/** Removes the copy of the user's profile that some records contain. Profiles are stored separately. */
const normalise = (
  member: CommunityMemberRecord & {avatar?: unknown; bio?: unknown; goals?: unknown},
  userId: string,
  metrics?: MemberMetrics,
): CommunityMemberRecord => {
  const {avatar: _avatar, bio: _bio, goals: _goals, ...record} = member
  return {...record, ...(metrics && {metrics: {...record.metrics, ...metrics}}), id: userId}
}

/** Reads the plain objects: Immer's drafts are slow for thousands of members. */
const membersOf = (state: CommunitiesState, communityId: string): CommunityMembers =>
  (original(state) ?? state).FIELD_COMMUNITY_MEMBERS[communityId] ?? {}

const metricsOf = (state: CommunitiesState, communityId: string) =>
  (original(state) ?? state).memberMetrics?.[communityId] ?? {}

/** Immer skips frozen objects. Otherwise, it would traverse all members after each change. */
const setMembers = (state: CommunitiesState, communityId: string, members: CommunityMembers) => {
  state.FIELD_COMMUNITY_MEMBERS[communityId] = Object.freeze(members)
}

const setMember = (
  state: CommunitiesState,
  communityId: string,
  userId: string,
  member: CommunityMemberRecord,
) => {
  const members = membersOf(state, communityId)
  const stored = members[userId]
  const metrics = metricsOf(state, communityId)[userId]
  const changed = replaceEqualDeep(stored, normalise(member, userId, metrics))
  if (changed === stored) return
  setMembers(state, communityId, {...members, [userId]: changed})
}

const removeMembers = (
  state: CommunitiesState,
  communityId: string,
  userIds: readonly string[],
) => {
  if (!state.FIELD_COMMUNITY_MEMBERS[communityId]) return
  const members = {...membersOf(state, communityId)}
  for (const userId of userIds) delete members[userId]
  setMembers(state, communityId, members)
}

const largestUpdate = (members: CommunityMembers) => {
  let largest = 0
  for (const userId in members) largest = Math.max(largest, members[userId]?.updatedAt ?? 0)
  return largest
}

export const CommunitiesReducer = createReducer(initialState, builder =>
  builder
    .addCase(ActiveCommunityChanged, (state, {payload}) => {
      if (typeof payload === 'string') state.FIELD_ACTIVE_COMMUNITY_ID = payload
    })
    .addCase(CommunityUpdated, (state, {payload: {community, communityId}}) => {
      const {FIELD_COMMUNITIES: records, FIELD_COMMUNITY_SETTINGS: settings} =
        original(state) ?? state
      const record = {
        ...community,
        communityId,
        communityThreads: null,
        eventThreads: null,
        experiments: null,
        settings: null,
      }
      state.FIELD_COMMUNITIES[communityId] = replaceEqualDeep(records[communityId], record)
      state.FIELD_COMMUNITY_SETTINGS[communityId] = replaceEqualDeep(
        settings[communityId],
        community.settings ?? {},
      )
    })
    .addCase(CommunityCreated, (state, {payload: {community, communityId}}) => {
      state.FIELD_COMMUNITIES[communityId] = {...community}
    })
    .addCase(CompactCommunities, (state, {payload: {communities = {}}}) => {
      for (const communityId of Object.keys(state.FIELD_COMMUNITIES)) {
        if (!communities[communityId]) removeGroup(state, communityId)
      }
    })
    // Also removes groups of which only the user's own member record was loaded.
    .addCase(GroupLost, (state, {payload}) => removeGroup(state, payload.communityId))
    .addCase(CommunityMembersLoaded, (state, {payload}) => {
      const {communityId, fromHiddenMembers, members} = payload
      const stored = membersOf(state, communityId)
      const merged = {...stored}
      const metrics = metricsOf(state, communityId)
      for (const [userId, member] of Object.entries(members)) {
        const completed = normalise(member, userId, metrics[userId])
        merged[userId] = replaceEqualDeep(stored[userId], completed)
      }
      setMembers(state, communityId, merged)
      // The two lists have separate resume times, because one may be complete when the other isn't.
      if (fromHiddenMembers) {
        const resumePoints = (state.communityHiddenMembersMaxUpdateTimestamp ??= {})
        const current = resumePoints[communityId] ?? 0
        resumePoints[communityId] = Math.max(current, largestUpdate(members) + 1)
      } else state.communityMembersMaxUpdateTimestamp[communityId] = largestUpdate(merged) + 1
    })
    .addCase(MemberMetricsLoaded, (state, {payload: {communityId, isComplete, metrics}}) => {
      const storedMetrics = metricsOf(state, communityId)
      const members = {...membersOf(state, communityId)}
      for (const [userId, counts] of Object.entries(metrics)) {
        const member = members[userId]
        if (member) {
          members[userId] = replaceEqualDeep(member, normalise(member, userId, counts))
        }
      }
      state.memberMetrics ??= {}
      state.memberMetrics[communityId] = {...storedMetrics, ...metrics}
      if (isComplete) (state.groupsWithMetrics ??= {})[communityId] = true
      setMembers(state, communityId, members)
    })
    .addCase(OneCommunityMemberUpdated, (state, {payload: {communityId, member, userId}}) =>
      setMember(state, communityId, userId, member),
    )
    .addCase(CommunityMembersRemoved, (state, {payload: {communityId, userIds}}) =>
      removeMembers(state, communityId, userIds),
    )
    .addCase(OneCommunityMemberRemoved, (state, {payload: {communityId, userId}}) =>
      removeMembers(state, communityId, [userId]),
    )
    .addCase(UserJoinedCommunity, (state, {payload: {communityId, member, userId}}) => {
      setMember(state, communityId, userId, {...membersOf(state, communityId)[userId], ...member})
      // The user left this group before, and hasn't been asked for feedback yet.
      if (state.groupFeedbackPromptCommunityId === communityId) {
        state.groupFeedbackPromptCommunityId = ''
      }
    })
    .addCase(UserLeftCommunity, (state, {payload: {communityId, promptForFeedback}}) => {
      removeGroup(state, communityId)
      state.FIELD_ACTIVE_COMMUNITY_ID = ''
      if (promptForFeedback) state.groupFeedbackPromptCommunityId = communityId
    })
    .addCase(CommunityProspectsLoaded, (state, {payload: {communityId, prospects}}) => {
      const members = membersOf(state, communityId)
      state.FIELD_COMMUNITY_PROSPECTS[communityId] = Object.fromEntries(
        Object.entries(prospects).filter(
          ([userId, {status}]) => !members[userId] && status !== 'ignored' && status !== 'joined',
        ),
      )
    })
    .addCase(CommunityAlumniLoaded, (state, {payload: {alumni, communityId}}) => {
      state.communityAlumni[communityId] = alumni
    })
    .addCase(CommunityCollabSettingsLoaded, (state, {payload: {collabSettings, communityId}}) => {
      state.FIELD_COMMUNITY_COLLAB_SETTINGS[communityId] = {...collabSettings}
    })
    .addCase(MailchimpSettingsLoaded, (state, {payload: {communityId, settings}}) => {
      state.adminSettings ??= {}
      state.adminSettings[communityId] = {...state.adminSettings[communityId], mailchimp: settings}
    })
    .addCase(UserCanceledMembership, (state, {payload}) => {
      state.groupFeedbackPromptCommunityId = payload
    })
    .addCase(GroupFeedbackModalDismissed, state => {
      state.groupFeedbackPromptCommunityId = ''
    })
    .addCase(PendingCreateCommunity, (state, {payload}) => {
      state.pendingCreateCommunity = payload
    })
    .addCase(CommunityDeletionsFollowed, (state, {payload: {communityId, timestamp}}) => {
      state.lastDeletionTimestamp[communityId] ??= timestamp
    })
    .addCase(CommunityScopedDeletionsLoaded, (state, {payload: {communityId, deletions}}) => {
      const members = membersOf(state, communityId)
      let latest = state.lastDeletionTimestamp[communityId] ?? 0
      for (const {memberId = '', timestamp = 0, type} of Object.values(deletions)) {
        latest = Math.max(latest, timestamp)
        const member = type === 'MEMBER' ? members[memberId] : undefined
        if (!member) continue
        // Keeps members who have rejoined since. Also keeps members who became inactive, which is recorded as
        // a deletion too: an admin's device may have loaded the inactive member first.
        const {hidden, joinTimestamp = 0, updatedAt = 0} = member
        if (joinTimestamp <= timestamp && !(hidden && updatedAt >= timestamp)) {
          delete state.FIELD_COMMUNITY_MEMBERS[communityId]?.[memberId]
        }
      }
      state.lastDeletionTimestamp[communityId] = latest
    })
    .addCase(AppColdStart, state => {
      state.groupFeedbackPromptCommunityId = ''
      state.pendingCreateCommunity = null
      if (state.communityMembersCleanedUp) return
      state.communityMembersCleanedUp = true
      for (const communityId of Object.keys(state.FIELD_COMMUNITY_MEMBERS)) {
        const members = Object.entries(membersOf(state, communityId))
        state.FIELD_COMMUNITY_MEMBERS[communityId] = Object.fromEntries(
          members.filter(([, member]) => Object.keys(member).length !== 1),
        )
      }
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction, SignedOutAction), () => initialState),
)
