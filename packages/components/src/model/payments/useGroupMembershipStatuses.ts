import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '../store/useAppDispatch'
import {PaymentsFirebase} from './PaymentsFirebase'
import {selectActiveGroupAllMembershipStatus} from './stripeSelectors'

/** How the active group's members stand, by user id, for those who run the group or an event. */
export const useGroupMembershipStatuses = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(
    () => dispatch(PaymentsFirebase.PaidMembershipStatusListener_ForGroup(communityId)),
    [communityId, dispatch],
  )
  return useSelector(selectActiveGroupAllMembershipStatus)
}
