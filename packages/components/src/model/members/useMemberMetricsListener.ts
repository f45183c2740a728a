import {useEffect} from 'react'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {MembersFirebase} from './MembersFirebase'

/** Completes the members with how often they came, for those who may know it. */
export const useMemberMetricsListener = (communityId: string, mayRead: boolean) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (communityId && mayRead) dispatch(MembersFirebase.AttachMemberMetricsListener(communityId))
  }, [communityId, dispatch, mayRead])
}
