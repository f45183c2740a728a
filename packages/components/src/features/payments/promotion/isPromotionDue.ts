import {DAY} from '@/model/time/durations'

type PromotionInputs = {
  /** how often the person has turned the promotion down, and when last */
  dismissals: {count?: number; lastTimestamp?: number} | undefined
  isOnboardingDue: boolean
  joinedAt: number
  launchedAt: number
}

/** Newcomers get two days in peace, whoever said no two weeks. */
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
