import {TranslationEngine} from '../../ui/translations/TranslationEngine'

/** What the screens of groups need of events until their area lands. */
export const SharedEventUtils = {
  HumanReadableDate: (timestamp: number) =>
    new Date(timestamp).toLocaleDateString(TranslationEngine.language, {
      day: 'numeric',
      month: 'short',
      weekday: 'short',
      year: 'numeric',
    }),
  /** In the device's own time zone unless another is given. */
  HumanReadableDateAndTime: (timestamp: number, timeZone?: string) =>
    new Date(timestamp).toLocaleString(TranslationEngine.language, {
      day: 'numeric',
      hour: 'numeric',
      minute: '2-digit',
      month: 'short',
      timeZone,
      weekday: 'short',
    }),
}

export const CheckInMilestoneVariant = {
  firstCheckIn: 'firstCheckIn',
  tenthCheckIn: 'tenthCheckIn',
} as const
export type CheckInMilestoneVariant =
  (typeof CheckInMilestoneVariant)[keyof typeof CheckInMilestoneVariant]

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
