import {useEffect} from 'react'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {MembersFirebase} from './MembersFirebase'

/** Loads members' attendance metrics into the store, if the user may read them. */
export const useMemberMetricsListener = (communityId: string, mayRead: boolean) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (communityId && mayRead) dispatch(MembersFirebase.AttachMemberMetricsListener(communityId))
  }, [communityId, dispatch, mayRead])
}
