import {atom, useAtom} from 'jotai'
import {useCallback, useMemo} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {UserGroupSettings} from '@/model/auth/settings/userSettingsRecord'
import {selectActiveUserGroupSettings} from '@/model/auth/settings/userSettingsSelectors'
import {DAY} from '@/model/time/durations'
import {findLastPassed, useClock} from '@/model/time/useClock'
import {CheckInMilestoneVariant} from './CheckInMilestoneVariant'

export type CheckInMilestone = {
  eventEndsAt: number
  eventId: string
  variant: CheckInMilestoneVariant
}

const celebrationPeriod = 30 * DAY

const isVariant = (variant = ''): variant is CheckInMilestoneVariant =>
  variant in CheckInMilestoneVariant

/** The milestones that the user has reached in the last 30 days. */
export const findMilestones = (
  settings: UserGroupSettings | undefined,
  now: number,
): CheckInMilestone[] =>
  Object.values(settings?.checkInMilestoneByVariant ?? {}).flatMap(
    ({eventEndsAt = 0, eventId = '', variant}) =>
      isVariant(variant) && now > eventEndsAt && now < eventEndsAt + celebrationPeriod
        ? [{eventEndsAt, eventId, variant}]
        : [],
  )

export const useCheckInMilestoneEligibility = ({communityId}: {communityId: string}) => {
  const settings = useSelector(selectActiveUserGroupSettings)[communityId]
  // Members usually check in while the event is running, and keep the app open until it has ended.
  const celebrationTimes = Object.values(settings?.checkInMilestoneByVariant ?? {}).flatMap(
    ({eventEndsAt = 0}) => [eventEndsAt + 1, eventEndsAt + celebrationPeriod],
  )
  const now = useClock(time => findLastPassed(celebrationTimes, time))
  return useMemo(() => findMilestones(settings, now), [now, settings])
}

/** The milestone to celebrate in a group. */
export const useHighestCheckInMilestone = (communityId: string) => {
  const milestones = useCheckInMilestoneEligibility({communityId})
  return milestones.find(({variant}) => variant === 'tenthCheckIn') ?? milestones[0]
}

/** The name of the counter for how often a milestone was shown. */
export const milestoneImpressionKey = ({
  eventId,
  variant,
}: Pick<CheckInMilestone, 'eventId' | 'variant'>) =>
  `${AnalyticsEvent.CheckInMilestone_Impression}_${variant}_${eventId}`

const visibilityAtom = atom(false)

/** Shared by all screens that can open the celebration. */
export const useCheckInMilestoneAlertVisibility = () => {
  const [isVisible, setIsVisible] = useAtom(visibilityAtom)
  const show = useCallback(() => setIsVisible(true), [setIsVisible])
  const hide = useCallback(() => setIsVisible(false), [setIsVisible])
  return [isVisible, show, hide] as const
}
