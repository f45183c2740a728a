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

/** Subscribes to a user's public profile. All components share one listener per user. */
export const useUserProfileListener = (userId: string, enabled = true) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (enabled && userId) void dispatch(listenForUserProfile(userId))
  }, [dispatch, enabled, userId])
}

/** A user's public profile; undefined until it has loaded. */
export const useUserProfile = (
  userId: string,
  {enabled = true}: {enabled?: boolean} = {},
): UserProfileRecord | undefined => {
  useUserProfileListener(userId, enabled)
  return useSelector((state: RootState) => selectAllUserProfiles(state)[userId])
}

/**
 * The URL of a user's photo: '' if there is none, null while unknown. `recordUrl` is the photo in a member
 * record, '' for none. Unlike these records, stored profiles are outdated until something listens to them.
 */
export const useUserPhotoUrl = (userId: string, size: number, recordUrl?: string): string | null =>
  useSelector((state: RootState) => {
    if (recordUrl) return recordUrl
    const photoUrl =
      userId === selectActiveUserId(state)
        ? selectActiveUserProfilePhotoUri(state)
        : (recordUrl ?? selectUserProfilePictureUrl(state, userId, size))
    if (photoUrl || recordUrl === '') return photoUrl
    const isKnown =
      !!selectAllUserProfiles(state)[userId] || selectUserProfileLoaded(state)[userId] === false
    return userId && !isKnown ? null : ''
  })
