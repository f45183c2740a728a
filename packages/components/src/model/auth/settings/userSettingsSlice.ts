import {createReducer, isAnyOf, original} from '@reduxjs/toolkit'
import {replaceEqualDeep} from '@tanstack/react-query'
import {CommunityCreated, UserJoinedCommunity} from '@/model/groups/groupsActions'
import {ResolveFirstAndLastNameFromUser} from '@/model/members/nameHelpers'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {SignedInAction, SigningOutAction} from '../authActions'
import {
  HideChatInfo,
  NetworkChanged,
  ToggleChatInfoVisible,
  UserSettingsChanged,
} from './userSettingsActions'
import type {
  NetworkRecord,
  ProfilePhotoRecord,
  UserGroupSettings,
  UserSettingsRecord,
} from './userSettingsRecord'

export type UserSettingsState = {
  chatInfoPaneVisible: boolean
  communityLastActivity: Record<string, number>
  email: string
  FIELD_COMMUNITY_IDS: string[]
  FIELD_MAIN_PROFILE_PHOTO_ID: string
  FIELD_NETWORK_IDS: string[]
  FIELD_NETWORKS: Record<string, NetworkRecord>
  /** Groups that the user has asked to join. */
  FIELD_PROSPECTIVE_COMMUNITY_IDS: string[]
  FIELD_USER_AVATAR_URI: string
  FIELD_USER_BIO: string
  FIELD_USER_CREATION_TIMESTAMP: number
  FIELD_USER_EXPERIMENTS: Record<string, boolean | number | string>
  FIELD_USER_GOALS: string
  FIELD_USER_PROFILE_PHOTOS: Record<string, ProfilePhotoRecord>
  firstName: string
  groupSettings: Record<string, UserGroupSettings>
  lastName: string
  latestPendingEventTimestamp: number
  newGroupIds: string[]
  /**
   * The user that the persisted data belongs to; at the next start another user may be signed in.
   */
  ownerId: string
  personalInviteIds: string[]
  userSettings: UserSettingsRecord
  /** Whether the record was loaded since app start. Before that, this is the persisted one. */
  userSettingsFetched: boolean
}

const initialState: UserSettingsState = {
  chatInfoPaneVisible: false,
  communityLastActivity: {},
  email: '',
  FIELD_COMMUNITY_IDS: [],
  FIELD_MAIN_PROFILE_PHOTO_ID: '',
  FIELD_NETWORK_IDS: [],
  FIELD_NETWORKS: {},
  FIELD_PROSPECTIVE_COMMUNITY_IDS: [],
  FIELD_USER_AVATAR_URI: '',
  FIELD_USER_BIO: '',
  FIELD_USER_CREATION_TIMESTAMP: 0,
  FIELD_USER_EXPERIMENTS: {},
  FIELD_USER_GOALS: '',
  FIELD_USER_PROFILE_PHOTOS: {},
  firstName: '',
  groupSettings: {},
  lastName: '',
  latestPendingEventTimestamp: 0,
  newGroupIds: [],
  ownerId: '',
  personalInviteIds: [],
  userSettings: {},
  userSettingsFetched: false,
}

const readRecord = (state: UserSettingsState, record: UserSettingsRecord): UserSettingsState => {
  const [firstName, lastName] = ResolveFirstAndLastNameFromUser(record)
  const {communities = {}, networks = {}, profilePhotos = {}, prospectiveCommunities = {}} = record
  const mainPhoto = Object.entries(profilePhotos).find(([, photo]) => photo.order === 1)
  return {
    chatInfoPaneVisible: state.chatInfoPaneVisible,
    communityLastActivity: record.communityLastActivity ?? {},
    email: record.email ?? '',
    FIELD_COMMUNITY_IDS: Object.keys(communities),
    FIELD_MAIN_PROFILE_PHOTO_ID: mainPhoto?.[0] ?? '',
    FIELD_NETWORK_IDS: Object.keys(networks),
    FIELD_NETWORKS: Object.fromEntries(
      Object.entries(state.FIELD_NETWORKS ?? {}).filter(([networkId]) => networkId in networks),
    ),
    FIELD_PROSPECTIVE_COMMUNITY_IDS: Object.keys(prospectiveCommunities).filter(
      communityId => !(communityId in communities),
    ),
    FIELD_USER_AVATAR_URI: record.avatar ?? '',
    FIELD_USER_BIO: record.bio ?? '',
    FIELD_USER_CREATION_TIMESTAMP: record.creationTimestamp ?? 0,
    FIELD_USER_EXPERIMENTS: record.experiments ?? {},
    FIELD_USER_GOALS: record.goals ?? '',
    FIELD_USER_PROFILE_PHOTOS: profilePhotos,
    firstName,
    groupSettings: record.groupSettings ?? {},
    lastName,
    latestPendingEventTimestamp: record.latestPendingEventTimestamp ?? 0,
    newGroupIds: Object.keys(record.newGroupIds ?? {}),
    ownerId: state.ownerId,
    personalInviteIds: Object.keys(record.personalInviteIds ?? {}),
    userSettings: record,
    userSettingsFetched: true,
  }
}

export const UserSettingsReducer = createReducer(initialState, builder =>
  builder
    // Unchanged fields keep their references, so components that select them don't rerender.
    .addCase(UserSettingsChanged, (draft, {payload}) => {
      const state = original(draft) ?? draft
      return replaceEqualDeep(state, readRecord(state, payload))
    })
    .addCase(NetworkChanged, (state, {payload: {network, networkId}}) => {
      state.FIELD_NETWORKS ??= {}
      if (network) state.FIELD_NETWORKS[networkId] = {...network, networkId}
      else delete state.FIELD_NETWORKS[networkId]
    })
    .addCase(ToggleChatInfoVisible, state => {
      state.chatInfoPaneVisible = !state.chatInfoPaneVisible
    })
    .addCase(HideChatInfo, state => {
      state.chatInfoPaneVisible = false
    })
    .addCase(CommunityCreated, (state, {payload: {communityId}}) => {
      if (!state.FIELD_COMMUNITY_IDS.includes(communityId)) {
        state.FIELD_COMMUNITY_IDS.push(communityId)
      }
    })
    .addCase(UserJoinedCommunity, (state, {payload: {communityId}}) => {
      if (state.FIELD_COMMUNITY_IDS.includes(communityId)) return
      state.FIELD_COMMUNITY_IDS.push(communityId)
      state.groupSettings ??= {}
      state.groupSettings[communityId] = {
        ...state.groupSettings[communityId],
        onboardingRequired: true,
      }
    })
    .addCase(SignedInAction, (state, {payload}) => {
      state.ownerId = payload
    })
    .addCase(AppColdStart, state => {
      state.userSettingsFetched = false
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
