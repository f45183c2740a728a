import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useHasRolePermission} from '../roles/useHasRolePermission'
import {useAppDispatch} from '../store/useAppDispatch'
import {selectIsZorviAdmin} from '../store/uiSelectors'
import {MembersFirebase} from './MembersFirebase'

/** Completes the members with how often they came, where the person may know it. */
export const useMemberMetricsListener = (communityId: string, mayRead: boolean) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (communityId && mayRead) dispatch(MembersFirebase.AttachMemberMetricsListener(communityId))
  }, [communityId, dispatch, mayRead])
}

/** Whoever may know how often others come gets the counts along. */
export const useMayReadCheckIns = (communityId: string) => {
  const isStaff = useSelector(selectIsZorviAdmin)
  const mayRead = useHasRolePermission({communityId, permission: 'checkInsRead'}) || isStaff
  useMemberMetricsListener(communityId, mayRead)
  return mayRead
}
