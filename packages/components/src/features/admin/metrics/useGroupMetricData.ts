import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {GroupSettingsFirebase} from '@/model/admin/GroupSettingsFirebase'
import {
  selectActiveCommunityAdminMetricEvents,
  selectActiveCommunityAdminMetricEventsLoaded,
} from '@/model/admin/groupSettingsSelectors'
import {
  selectActiveCommunityId,
  selectActiveCommunityProfile,
} from '@/model/groups/communitiesSelectors'
import {StripeFirebase} from '@/model/payments/StripeFirebase'
import {
  selectActiveGroupPayments,
  selectStripeGroupPayments,
} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'

const selectArePaymentsLoaded = (state: RootState) =>
  selectActiveCommunityId(state) in selectStripeGroupPayments(state)

/** The active group's payments in all currencies, and its own currency. */
export const useGroupPayments = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(StripeFirebase.CommunityPaymentsListener(communityId))
  }, [communityId, dispatch])
  return {
    arePaymentsLoaded: useSelector(selectArePaymentsLoaded),
    currency: useSelector(selectActiveCommunityProfile).presentmentCurrency || 'usd',
    payments: useSelector(selectActiveGroupPayments),
  }
}

/**
 * The active group's payments and membership events. Attaches the listeners itself, because a link can open
 * any of the metrics screens first.
 */
export const useGroupMetricData = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(GroupSettingsFirebase.CommunityAdminMetricEventsListener(communityId))
  }, [communityId, dispatch])
  const {arePaymentsLoaded, payments} = useGroupPayments()
  const areEventsLoaded = useSelector(selectActiveCommunityAdminMetricEventsLoaded)
  return {
    areLoaded: arePaymentsLoaded && areEventsLoaded,
    events: useSelector(selectActiveCommunityAdminMetricEvents),
    payments,
  }
}
