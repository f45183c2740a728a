import {useEffect} from 'react'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {PaymentsFirebase} from '../PaymentsFirebase'

/** Which plan each member of a group has. */
export const usePlanListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (!communityId) return
    dispatch(
      PaymentsFirebase.StripeSubscriptionsMembershipPlanAssignmentsListener_ForGroup(communityId),
    )
    dispatch(PaymentsFirebase.StripeSubscriptionsListener_ForGroup(communityId))
  }, [communityId, dispatch])
}
