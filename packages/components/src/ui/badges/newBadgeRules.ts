import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {DAY} from '@/model/time/durations'

/** When each advertised feature came out, by the interaction that uses it. */
const launchTimes: Record<string, number> = {
  [AnalyticsEvent.ALBUM_OPEN]: 1702596073000,
  [AnalyticsEvent.CheckInCountPressed]: 1701653837000,
  [AnalyticsEvent.EditableImage_GenerateWithAi]: 1708027650503,
  [AnalyticsEvent.Event_PersonalEventEducation_Viewed]: 1711004400000,
  [AnalyticsEvent.Events_Edit_RegistrationType_GuestsToggled]: 1707379200000,
}

type NewBadgeCase = {
  accountCreatedAt: number
  durationDays: number
  /** Without a limit, the first use ends the badge. */
  maxInteractions?: number
  now: number
  /** How often the person used the feature; nothing while no use is recorded. */
  useCount?: number
  userInteractionId: string
}

/** A feature is new to those who were here before it, for a while, until they use it. */
export const isFeatureNew = ({
  accountCreatedAt,
  durationDays,
  maxInteractions,
  now,
  useCount,
  userInteractionId,
}: NewBadgeCase) => {
  const launchedAt = launchTimes[userInteractionId] ?? 0
  return (
    accountCreatedAt < launchedAt &&
    Math.trunc((now - launchedAt) / DAY) < durationDays &&
    (useCount === undefined || (maxInteractions !== undefined && useCount < maxInteractions))
  )
}
