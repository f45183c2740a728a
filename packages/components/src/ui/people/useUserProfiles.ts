import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {listenForUserProfile} from '@/model/auth/profiles/listenForUserProfile'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import {selectAllUserProfiles} from '@/model/auth/profiles/userProfilesSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Subscribes to the public profiles of these users. Returns all loaded profiles by user id. */
export const useUserProfiles = (
  userIds: readonly string[] | null | undefined,
): Record<string, UserProfileRecord> => {
  const dispatch = useAppDispatch()
  // Callers often pass a new array on each render.
  const idList = userIds?.join() ?? ''
  useEffect(() => {
    if (!idList) return
    for (const userId of idList.split(',')) void dispatch(listenForUserProfile(userId))
  }, [dispatch, idList])
  return useSelector(selectAllUserProfiles)
}
