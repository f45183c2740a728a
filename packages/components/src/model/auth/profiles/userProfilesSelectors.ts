import {createSelector} from '@reduxjs/toolkit'
import {sortByName} from '@/translations/nameOrder'
import {type AuthRootState, selectActiveUserId} from '../authSelectors'
import {GetBestUserProfilePhotoUrl} from './userProfilePhotos'
import type {UserProfileRecord} from './userProfileRecord'
import type {UserProfilesState} from './userProfilesSlice'

export type UserProfilesRootState = {userProfiles: Partial<UserProfilesState>}

const noProfiles: Record<string, UserProfileRecord> = Object.freeze({})
const noProfile: UserProfileRecord = Object.freeze({})
const nothingLoaded: Record<string, boolean> = Object.freeze({})

export const selectAllUserProfiles = ({userProfiles}: UserProfilesRootState) =>
  userProfiles.FIELD_USER_PROFILES ?? noProfiles
export const selectUserProfiles = selectAllUserProfiles

/** @public */
export const selectAllUserProfiles_Sorted = createSelector(selectAllUserProfiles, profiles =>
  sortByName(Object.values(profiles), ({fullName}) => fullName),
)

export const selectOneUserProfile = (state: UserProfilesRootState, userId: string) =>
  selectAllUserProfiles(state)[userId] ?? noProfile
export const selectActiveUserProfile = (state: AuthRootState & UserProfilesRootState) =>
  selectOneUserProfile(state, selectActiveUserId(state))

export const selectUserFullName = (state: UserProfilesRootState, userId: string) =>
  selectOneUserProfile(state, userId).fullName?.trim() ?? ''
/** @public */
export const selectUserAboutMe = (state: UserProfilesRootState, userId: string) =>
  selectOneUserProfile(state, userId).bio?.trim() ?? ''
/** @public */
export const selectUserInterests = (state: UserProfilesRootState, userId: string) =>
  selectOneUserProfile(state, userId).goals?.trim() ?? ''
export const selectUserProfilePictureUrl = (
  state: UserProfilesRootState,
  userId: string,
  size: number,
) => GetBestUserProfilePhotoUrl(selectOneUserProfile(state, userId), size)

/** @public */
export const selectSelectedUserId = ({userProfiles}: UserProfilesRootState) =>
  userProfiles.selectedUserId ?? ''
export const selectUserProfileLoaded = ({userProfiles}: UserProfilesRootState) =>
  userProfiles.userProfilesLoaded ?? nothingLoaded
