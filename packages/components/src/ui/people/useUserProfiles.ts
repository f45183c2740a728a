import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {listenForUserProfile} from '@/model/auth/profiles/listenForUserProfile'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import {selectAllUserProfiles} from '@/model/auth/profiles/userProfilesSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Asks for these people's public profiles; gives every profile that has arrived, by user id. */
export const useUserProfiles = (
  userIds: readonly string[] | null | undefined,
): Record<string, UserProfileRecord> => {
  const dispatch = useAppDispatch()
  // Callers often build the list anew at each drawing.
  const idList = userIds?.join() ?? ''
  useEffect(() => {
    if (!idList) return
    for (const userId of idList.split(',')) void dispatch(listenForUserProfile(userId))
  }, [dispatch, idList])
  return useSelector(selectAllUserProfiles)
}
