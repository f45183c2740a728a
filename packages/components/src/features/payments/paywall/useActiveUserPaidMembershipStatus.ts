import {use, useCallback, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {type CommunitiesRootState, selectCommunityMember} from '@/model/groups/communitiesSelectors'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {selectGroupPaymentPlans} from '@/model/payments/plans/planSelectors'
import {SetActiveMembershipPlanSignUp} from '@/model/payments/stripeActions'
import {StripeFirebase} from '@/model/payments/StripeFirebase'
import {
  type PaymentsRootState,
  selectStripeUser,
  selectUserMembershipStatus,
} from '@/model/payments/stripeSelectors'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {canUpgrade, isPaywallDue} from './paywallRules'
import {PaywallVisibilityContext} from './PaywallVisibilityContext'

/** Whether the user has to buy a group's membership, or can, and a function that opens the paywall. */
export const useActiveUserPaidMembershipStatus = ({
  communityProfile,
  roleOverride,
}: {
  communityProfile: CommunityProfileRecord | null | undefined
  /** A role that the user gets with an invite. It may be exempt from paying. */
  roleOverride?: RoleRecord | null
}) => {
  const communityId = communityProfile?.communityId ?? ''
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const [{visible}, setVisibility] = use(PaywallVisibilityContext)
  const userId = useSelector(selectActiveUserId)
  const stripeUser = useSelector(selectStripeUser)
  const member = useSelector((state: CommunitiesRootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const membership = useSelector((state: PaymentsRootState) =>
    selectUserMembershipStatus(state, communityId),
  )
  // A group can end its voluntary membership by deleting all plans.
  const hasPlans = useSelector(
    (state: PaymentsRootState) => selectGroupPaymentPlans(state, communityId).length > 0,
  )
  const {
    data: communityState,
    isLoadingError,
    refetch,
  } = useCommunityStateQuery({communityId, enabled: userId !== ''})

  useEffect(() => {
    dispatch(StripeFirebase.UserListener(userId, logger))
  }, [dispatch, logger, userId])
  useEffect(() => {
    if (!communityId || !userId) return
    dispatch(
      PaymentsFirebase.StripeSubscriptionsMembershipPlanAssignmentsListener_ForActiveUser(
        communityId,
      ),
    )
    dispatch(PaymentsFirebase.PaidMembershipStatusListener_ForActiveUser(communityId, userId))
  }, [communityId, dispatch, userId])

  const onStartMembership = useCallback(
    (context: string) => {
      if (visible) return
      setVisibility({visible: true})
      dispatch(SetActiveMembershipPlanSignUp(communityId))
      logger.logEvent(AnalyticsEvent.SUBSCRIPTION_INIT, {communityId, context})
    },
    [communityId, dispatch, logger, setVisibility, visible],
  )

  // On a new or offline device, members who have paid must not be asked to pay again.
  const isKnown = userId === '' || (membership !== null && communityState !== undefined)
  const inputs = {
    communityProfile,
    isExempt: communityState?.roleBenefits?.paidMembershipExempt ?? false,
    member,
    membership,
    roleOverride,
    stripeUser,
  }
  return {
    canUpgradeMembership: isKnown && hasPlans && canUpgrade(inputs),
    isExempt: inputs.isExempt,
    isBanned: communityState?.isBanned ?? false,
    /** The status has loaded. Users aren't asked to pay before. */
    isKnown,
    mayLeadAgain: communityState?.mayLeadAgain ?? false,
    onStartMembership,
    /** Set if loading the status has failed. */
    retry: isLoadingError ? () => void refetch() : undefined,
    showPaywall: isKnown && isPaywallDue(inputs),
  }
}
