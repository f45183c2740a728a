import {createSelector} from '@reduxjs/toolkit'
import {PrimarySupportGroupId} from '@/config/settings'
import {CombineFirstAndLastName} from '@/model/members/nameHelpers'
import type {UserGroupSettings, UserSettingsRecord} from './userSettingsRecord'
import type {UserSettingsState} from './userSettingsSlice'

/** State that an earlier app version stored may lack any field. */
export type UserSettingsRootState = {userSettings: Partial<UserSettingsState>}

const noIds: string[] = []
const noRecord: UserSettingsRecord = Object.freeze({})
const noGroupSettings: Record<string, UserGroupSettings> = Object.freeze({})
const noNetworks: UserSettingsState['FIELD_NETWORKS'] = Object.freeze({})
const noPhotos: UserSettingsState['FIELD_USER_PROFILE_PHOTOS'] = Object.freeze({})
const noExperiments: UserSettingsState['FIELD_USER_EXPERIMENTS'] = Object.freeze({})

export const selectUserSettings = ({userSettings}: UserSettingsRootState) =>
  userSettings.userSettings ?? noRecord
/**
 * Whether the record was loaded since app start. Before that, the slice holds the persisted one.
 */
export const selectUserSettingsFetched = ({userSettings}: UserSettingsRootState) =>
  userSettings.userSettingsFetched ?? false

/** Whether the persisted settings belong to another user. */
export const selectHasSettingsOfOtherUser = (
  {userSettings}: UserSettingsRootState,
  userId: string,
) => {
  const {ownerId, userSettings: settings = noRecord} = userSettings
  return ownerId ? ownerId !== userId : Object.keys(settings).length > 0
}

export const selectActiveUserEmail = ({userSettings}: UserSettingsRootState) =>
  userSettings.email ?? ''
export const selectActiveUserFirstName = ({userSettings}: UserSettingsRootState) =>
  userSettings.firstName ?? ''
export const selectActiveUserLastName = ({userSettings}: UserSettingsRootState) =>
  userSettings.lastName ?? ''
export const selectActiveUserFullName = (state: UserSettingsRootState) =>
  CombineFirstAndLastName(selectActiveUserFirstName(state), selectActiveUserLastName(state))
export const selectActiveUserAboutMe = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_USER_BIO ?? ''
export const selectActiveUserInterests = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_USER_GOALS ?? ''
export const selectActiveUserCreationTimestamp = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_USER_CREATION_TIMESTAMP ?? 0
export const selectActiveUserExperiments = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_USER_EXPERIMENTS ?? noExperiments

export const selectActiveUserAvatarUri = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_USER_AVATAR_URI ?? ''
export const selectActiveUserProfilePhotos = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_USER_PROFILE_PHOTOS ?? noPhotos
export const selectActiveUserMainProfilePhotoId = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_MAIN_PROFILE_PHOTO_ID ?? ''
export const selectActiveUserProfilePhotoUri = (state: UserSettingsRootState) =>
  selectActiveUserProfilePhotos(state)[selectActiveUserMainProfilePhotoId(state)]?.url ||
  selectActiveUserAvatarUri(state)

export const selectActiveUserCommunityIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_COMMUNITY_IDS ?? noIds
export const selectActiveUserGroupSettings = ({userSettings}: UserSettingsRootState) =>
  userSettings.groupSettings ?? noGroupSettings
export const selectActiveUserIsZorviSupportTeamMember = (state: UserSettingsRootState) =>
  PrimarySupportGroupId !== '' &&
  selectActiveUserCommunityIds(state).includes(PrimarySupportGroupId)
export const selectActiveUserLastPendingEventTimestamp = ({userSettings}: UserSettingsRootState) =>
  userSettings.latestPendingEventTimestamp ?? 0
export const selectNewGroupIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.newGroupIds ?? noIds
export const selectPersonalInviteIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.personalInviteIds ?? noIds
export const selectProspectiveCommunityIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_PROSPECTIVE_COMMUNITY_IDS ?? noIds
export const selectProspectiveCommunityIdsSet = createSelector(
  selectProspectiveCommunityIds,
  communityIds => new Set(communityIds),
)

export const selectAllNetworkIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_NETWORK_IDS ?? noIds
export const selectAllNetworks = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_NETWORKS ?? noNetworks
/** @public */
export const selectChatInfoVisible = ({userSettings}: UserSettingsRootState) =>
  userSettings.chatInfoPaneVisible ?? false

/** The group with the latest activity, else the first one. */
export const selectLastActiveCommunityId = createSelector(
  [
    ({userSettings}: UserSettingsRootState) => userSettings.communityLastActivity,
    selectActiveUserCommunityIds,
  ],
  (activity = {}, communityIds) => {
    let latest = {communityId: communityIds[0] ?? '', timestamp: 0}
    for (const [communityId, timestamp] of Object.entries(activity)) {
      if (timestamp > latest.timestamp) latest = {communityId, timestamp}
    }
    return latest.communityId
  },
)
