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
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {CheckInMilestoneModal} from './CheckInMilestoneModal'

/** Earlier events had no cards: nobody is surprised with one. */
const launchedAt = 1711576012559

/** A milestone is celebrated unasked once, and not over a window in which somebody is busy. */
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
  const celebrated = useRef('')
  useEffect(() => {
    if (!isDue || isBusy || celebrated.current === key) return
    celebrated.current = key
    show()
  }, [isBusy, isDue, key, show])
  return milestone
}

/** Celebrates a member's first and tenth event in the group. */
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
