import {useContext, useEffect, useRef} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {
  selectUserImpressionMetrics,
  selectUserImpressionMetricsLoaded,
} from '@/model/analytics/userEventsSelectors'
import {
  type CheckInMilestone,
  milestoneImpressionKey,
  useCheckInMilestoneAlertVisibility,
  useHighestCheckInMilestone,
} from '@/model/events/milestones/checkInMilestones'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {isTyping} from '@/ui/inputs/isTyping'
import {hasOpenOverlay, useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {CheckInMilestoneModal} from './CheckInMilestoneModal'

/** Milestones of events before the launch aren't shown. */
const launchedAt = 1711576012559

/** Opens the milestone card automatically, once, and only when no other overlay is open. */
export const useAutoOpenCheckInMilestoneModal = (milestone: CheckInMilestone | undefined) => {
  const {E2E_TEST_MODE = false} = useZorviConfig()
  const [, show] = useCheckInMilestoneAlertVisibility()
  const isLoaded = useSelector(selectUserImpressionMetricsLoaded)
  const impressions = useSelector(selectUserImpressionMetrics)
  const key = milestone ? milestoneImpressionKey(milestone) : ''
  const isDue =
    !!milestone &&
    isLoaded &&
    !E2E_TEST_MODE &&
    milestone.eventEndsAt >= launchedAt &&
    !impressions[key]?.count
  const isBusy = useHasOpenOverlay()
  const lastShownKey = useRef('')
  useEffect(() => {
    // `isBusy` doesn't include an overlay that opens in the same render, such as the request for a phone number.
    if (!isDue || isBusy || hasOpenOverlay() || lastShownKey.current === key) return
    // Users who are writing when the event ends see the card after the next overlay, or at the next start.
    if (isTyping()) return
    lastShownKey.current = key
    show()
  }, [isBusy, isDue, key, show])
  return milestone
}

/** Congratulates the member on their first and tenth event in the group. */
export function CheckInMilestoneAlert() {
  const {communityId} = useContext(CommunityContext)
  const milestone = useAutoOpenCheckInMilestoneModal(useHighestCheckInMilestone(communityId))
  const [isVisible, , hide] = useCheckInMilestoneAlertVisibility()
  return milestone ? (
    <CheckInMilestoneModal
      eventId={milestone.eventId}
      onDismiss={hide}
      variant={milestone.variant}
      visible={isVisible}
    />
  ) : null
}
