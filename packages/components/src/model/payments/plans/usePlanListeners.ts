import {useEffect} from 'react'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {PaymentsFirebase} from '../PaymentsFirebase'

/** Listens to the plans of a group's members. */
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
