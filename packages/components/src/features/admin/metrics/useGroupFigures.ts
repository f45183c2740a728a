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

const selectArePaymentsKnown = (state: RootState) =>
  selectActiveCommunityId(state) in selectStripeGroupPayments(state)

/** What the active group was paid, in its own currency and in others. */
export const useGroupPayments = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(StripeFirebase.CommunityPaymentsListener(communityId))
  }, [communityId, dispatch])
  return {
    arePaymentsKnown: useSelector(selectArePaymentsKnown),
    currency: useSelector(selectActiveCommunityProfile).presentmentCurrency || 'usd',
    payments: useSelector(selectActiveGroupPayments),
  }
}

/** All that tells who pays in the active group. A link may open any of the screens that ask first. */
export const useGroupFigures = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(GroupSettingsFirebase.CommunityAdminMetricEventsListener(communityId))
  }, [communityId, dispatch])
  const {arePaymentsKnown, payments} = useGroupPayments()
  const areEventsLoaded = useSelector(selectActiveCommunityAdminMetricEventsLoaded)
  return {
    areLoaded: arePaymentsKnown && areEventsLoaded,
    events: useSelector(selectActiveCommunityAdminMetricEvents),
    payments,
  }
}
