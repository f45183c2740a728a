import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '../../features/auth/authSelectors'
import {listenForUserProfile} from '../../features/auth/listenForUserProfile'
import type {UserProfileRecord} from '../../features/auth/userProfileRecord'
import {
  selectAllUserProfiles,
  selectUserProfilePictureUrl,
} from '../../features/auth/userProfilesSelectors'
import {selectActiveUserProfilePhotoUri} from '../../features/auth/userSettingsSelectors'
import type {RootState} from '../../features/store/RootState'
import {useAppDispatch} from '../../features/store/useAppDispatch'

/** Keeps a person's public profile arriving; one listener a person serves the whole app. */
export const useUserProfileListener = (userId: string, enabled = true) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (enabled && userId) void dispatch(listenForUserProfile(userId))
  }, [dispatch, enabled, userId])
}

/** A person's public profile, or nothing until it has arrived. */
export const useUserProfile = (
  userId: string,
  {enabled = true}: {enabled?: boolean} = {},
): UserProfileRecord | undefined => {
  useUserProfileListener(userId, enabled)
  return useSelector((state: RootState) => selectAllUserProfiles(state)[userId])
}

/** The address of a person's photo: '' when they have none, null while that isn't known yet. */
export const useUserPhotoUrl = (userId: string, size: number): string | null =>
  useSelector((state: RootState) => {
    const photoUrl =
      userId === selectActiveUserId(state)
        ? selectActiveUserProfilePhotoUri(state)
        : selectUserProfilePictureUrl(state, userId, size)
    if (photoUrl) return photoUrl
    return userId && !selectAllUserProfiles(state)[userId] ? null : ''
  })
