import {useContext, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '../../../config/ZorviConfigContext'
import {
  selectUserImpressionMetrics,
  selectUserImpressionMetricsLoaded,
} from '../../../model/analytics/userEventsSelectors'
import {
  type CheckInMilestone,
  milestoneImpressionKey,
  useCheckInMilestoneAlertVisibility,
  useHighestCheckInMilestone,
} from '../../../model/events/milestones/checkInMilestones'
import {CommunityContext} from '../../../model/groups/CommunityContext'
import {CheckInMilestoneModal} from './CheckInMilestoneModal'

/** Earlier events had no cards: nobody is surprised with one. */
const launchedAt = 1711576012559

/** A milestone is celebrated unasked once. */
export const useAutoOpenCheckInMilestoneModal = (milestone: CheckInMilestone | undefined) => {
  const {E2E_TEST_MODE = false} = useZorviConfig()
  const [, show] = useCheckInMilestoneAlertVisibility()
  const isLoaded = useSelector(selectUserImpressionMetricsLoaded)
  const impressions = useSelector(selectUserImpressionMetrics)
  const isDue =
    !!milestone &&
    isLoaded &&
    !E2E_TEST_MODE &&
    milestone.eventEndsAt >= launchedAt &&
    !impressions[milestoneImpressionKey(milestone)]?.count
  useEffect(() => {
    if (isDue) show()
  }, [isDue, show])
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
