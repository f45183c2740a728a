import {createSelector} from '@reduxjs/toolkit'

export type UserGroupSettings = {onboardingRequired?: boolean}
type ProfilePhotoEntry = {order?: number; url?: string}

/** The fields that these selectors read; a stored state of an earlier version may lack any. */
export type UserSettingsState = {
  communityLastActivity?: Record<string, number>
  email?: string
  FIELD_COMMUNITY_IDS?: string[]
  FIELD_MAIN_PROFILE_PHOTO_ID?: string
  FIELD_PROSPECTIVE_COMMUNITY_IDS?: string[]
  FIELD_USER_AVATAR_URI?: string
  FIELD_USER_CREATION_TIMESTAMP?: number
  FIELD_USER_PROFILE_PHOTOS?: Record<string, ProfilePhotoEntry>
  groupSettings?: Record<string, UserGroupSettings>
  newGroupIds?: string[]
  userSettingsFetched?: boolean
}

export type UserSettingsRootState = {userSettings: UserSettingsState}

const noIds: string[] = []
const noSettings: Record<string, UserGroupSettings> = Object.freeze({})

/** Whether the record has arrived in this run; before that, the slice holds the last run's. */
export const selectUserSettingsFetched = ({userSettings}: UserSettingsRootState) =>
  userSettings.userSettingsFetched ?? false

export const selectActiveUserCommunityIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_COMMUNITY_IDS ?? noIds
export const selectProspectiveCommunityIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_PROSPECTIVE_COMMUNITY_IDS ?? noIds
export const selectNewGroupIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.newGroupIds ?? noIds
export const selectActiveUserCreationTimestamp = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_USER_CREATION_TIMESTAMP ?? 0
export const selectActiveUserEmail = ({userSettings}: UserSettingsRootState) =>
  userSettings.email ?? ''
export const selectActiveUserGroupSettings = ({userSettings}: UserSettingsRootState) =>
  userSettings.groupSettings ?? noSettings

export const selectActiveUserProfilePhotoUri = ({userSettings}: UserSettingsRootState) => {
  const mainPhoto =
    userSettings.FIELD_USER_PROFILE_PHOTOS?.[userSettings.FIELD_MAIN_PROFILE_PHOTO_ID ?? '']
  return mainPhoto?.url || userSettings.FIELD_USER_AVATAR_URI || ''
}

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
