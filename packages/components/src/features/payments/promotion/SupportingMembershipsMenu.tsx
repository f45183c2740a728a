import {useEffect, useEffectEvent, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementCommunityInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectCommunityInteractionMetricsLoaded,
  selectCommunityInteractions,
} from '@/model/analytics/userEventsSelectors'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserGroupSettings} from '@/model/auth/settings/userSettingsSelectors'
import {
  selectAllCommunityProfiles,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {useActiveUserPaidMembershipStatus} from '../paywall/useActiveUserPaidMembershipStatus'
import {isPromotionDue} from './isPromotionDue'
import {dismissalCounter, SupportingMembershipPromo} from './SupportingMembershipPromo'

/** The promotion opens this many ms after the screen. */
const openingDelay = 4000

/** Whether to show the promotion now; false while its inputs are loading. */
const useIsPromotionDue = (communityId: string, canUpgrade: boolean) =>
  useSelector((state: RootState) => {
    const member = selectCommunityMembersForCommunityId(state, communityId)[
      selectActiveUserId(state)
    ]
    const isLoaded = selectCommunityInteractionMetricsLoaded(state)[communityId]
    if (!canUpgrade || !isLoaded || member?.isLead) return false
    return isPromotionDue(
      {
        dismissals: selectCommunityInteractions(state)[communityId]?.[dismissalCounter],
        isOnboardingDue: !!selectActiveUserGroupSettings(state)[communityId]?.onboardingRequired,
        joinedAt: member?.joinTimestamp ?? 0,
        launchedAt: selectAllCommunityProfiles(state)[communityId]?.membershipLaunchedAt ?? 0,
      },
      Date.now(),
    )
  })

/** Asks members without a membership to support their group. Opens when due, or with `visible`. */
export function SupportingMembershipsMenu({
  communityId,
  onDismissCard,
  disableAutoOpen = false,
  visible = false,
}: {
  communityId: string
  onDismissCard?: () => void
  /** Set this if another instance on the screen already opens automatically. */
  disableAutoOpen?: boolean
  visible?: boolean
}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const communityProfile = useSelector(
    (state: RootState) => selectAllCommunityProfiles(state)[communityId],
  )
  const {canUpgradeMembership, onStartMembership} = useActiveUserPaidMembershipStatus({
    communityProfile,
  })
  const isDue = useIsPromotionDue(communityId, canUpgradeMembership) && !disableAutoOpen
  const isBusy = useHasOpenOverlay()
  const [isShown, setIsShown] = useState(visible)
  const [lastVisible, setLastVisible] = useState(visible)
  if (visible !== lastVisible) {
    setLastVisible(visible)
    if (visible) setIsShown(true)
  }
  if (isShown && !canUpgradeMembership) setIsShown(false)

  const open = useEffectEvent(() => setIsShown(true))
  useEffect(() => {
    if (isDue) logger.logEvent(AnalyticsEvent.SupportingMembership_PromoViewed)
  }, [communityId, isDue, logger])
  useEffect(() => {
    if (!isDue || isBusy) return undefined
    const timer = setTimeout(() => open(), openingDelay)
    return () => clearTimeout(timer)
  }, [communityId, isBusy, isDue])

  const dismiss = () => {
    logger.logEvent(AnalyticsEvent.SupportingMembership_PromoDismissed)
    void dispatch(IncrementCommunityInteraction(communityId, dismissalCounter))
    setIsShown(false)
    onDismissCard?.()
  }
  return (
    <ZorviContextualMenu detached onDismiss={dismiss} visible={isShown}>
      <SupportingMembershipPromo
        communityId={communityId}
        onDismiss={dismiss}
        onStartMembership={onStartMembership}
      />
    </ZorviContextualMenu>
  )
}
