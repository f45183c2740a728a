import type {CheckInMilestoneVariant} from '../events/checkInMilestones'

/** The milestone to celebrate in a group: none before there are events to check in to. */
export const useHighestCheckInMilestone = (
  _communityId: string,
): {variant: CheckInMilestoneVariant} | undefined => undefined

const nothingToShow = () => undefined
const hiddenAlert: [visible: boolean, show: () => void, hide: () => void] = [
  false,
  nothingToShow,
  nothingToShow,
]
export const useCheckInMilestoneAlertVisibility = () => hiddenAlert
