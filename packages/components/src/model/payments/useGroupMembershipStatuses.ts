import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {PaymentsFirebase} from './PaymentsFirebase'
import {selectGroupMembershipStatuses, type StripeRootState} from './stripeSelectors'

/**
 * How a group's members stand, by user id, for those who run the group or an event: hosts take
 * attendance while another of their groups is the active one.
 */
export const useGroupMembershipStatuses = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(
    () => dispatch(PaymentsFirebase.PaidMembershipStatusListener_ForGroup(communityId)),
    [communityId, dispatch],
  )
  return useSelector((state: StripeRootState) => selectGroupMembershipStatuses(state, communityId))
}
