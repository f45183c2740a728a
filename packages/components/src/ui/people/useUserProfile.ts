import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {listenForUserProfile} from '@/model/auth/profiles/listenForUserProfile'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import {
  selectAllUserProfiles,
  selectUserProfileLoaded,
  selectUserProfilePictureUrl,
} from '@/model/auth/profiles/userProfilesSelectors'
import {selectActiveUserProfilePhotoUri} from '@/model/auth/settings/userSettingsSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'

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
    const isKnown =
      !!selectAllUserProfiles(state)[userId] || selectUserProfileLoaded(state)[userId] === false
    return userId && !isKnown ? null : ''
  })
