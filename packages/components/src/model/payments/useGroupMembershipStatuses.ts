import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {PaymentsFirebase} from './PaymentsFirebase'
import {selectGroupMembershipStatuses, type StripeRootState} from './stripeSelectors'

/**
 * The membership status of a group's members by user id, for leaders and event hosts. Takes a group
 * id, because hosts may check attendance while another group is active.
 */
export const useGroupMembershipStatuses = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(
    () => dispatch(PaymentsFirebase.PaidMembershipStatusListener_ForGroup(communityId)),
    [communityId, dispatch],
  )
  return useSelector((state: StripeRootState) => selectGroupMembershipStatuses(state, communityId))
}
