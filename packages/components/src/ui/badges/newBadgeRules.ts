import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {DAY} from '@/model/time/durations'

/** Launch time of each advertised feature, by the id of the interaction that uses it. */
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
  /** Omitted: the first use hides the badge. */
  maxInteractions?: number
  now: number
  /** How often the user has used the feature; undefined if no use is recorded. */
  useCount?: number
  userInteractionId: string
}

/** A feature is new for a limited time, for users who signed up before its launch and haven't used it yet. */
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
