import {useFocusEffect} from '@react-navigation/native'
import {useCallback} from 'react'
import {useSelector} from 'react-redux'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useGroupVersionCheck} from '@/model/groups/useGroupVersionCheck'
import {selectActiveUserIsAdminInActiveCommunity} from '@/model/members/memberSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useMembersListener} from '@/model/members/useGroupMembers'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useRequestListeners} from './useRequestListeners'

/** Subscribes to the data in the directory that the user may read. */
export const useDirectoryListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)

  useMembersListener(communityId)
  useRequestListeners(communityId)
  useGroupVersionCheck('membersTab', useCommunityStateQuery({communityId}).data)
  useFocusEffect(
    useCallback(() => {
      // Runs again once the members have loaded: only then is it known whether the user is an admin.
      if (!communityId || !isAdmin) return
      // Includes members who have become inactive since the last visit, such as after a free trial.
      void dispatch(MembersFirebase.ReloadHiddenMembers(communityId))
    }, [communityId, dispatch, isAdmin]),
  )
}
