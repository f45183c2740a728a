import {DAY} from '@/model/time/durations'

type PromotionInputs = {
  /** how often and when the user last dismissed the promotion */
  dismissals: {count?: number; lastTimestamp?: number} | undefined
  isOnboardingDue: boolean
  joinedAt: number
  launchedAt: number
}

/** Waits two weeks after a dismissal, and two days after joining unless the membership launched before. */
export const isPromotionDue = (
  {dismissals, isOnboardingDue, joinedAt, launchedAt}: PromotionInputs,
  now: number,
) => {
  const daysSince = (time: number) => Math.floor((now - time) / DAY)
  if (isOnboardingDue || !joinedAt) return false
  if (dismissals?.count) return daysSince(dismissals.lastTimestamp ?? 0) >= 14
  const hasJoinedAfterLaunch = launchedAt > 0 && joinedAt - launchedAt >= DAY
  return hasJoinedAfterLaunch || daysSince(joinedAt) >= 2
}
