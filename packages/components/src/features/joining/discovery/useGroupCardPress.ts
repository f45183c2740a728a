import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'

/** A tap opens the group first; that it happened is told a moment later. */
export const useGroupCardPress = (
  communityId: string,
  onPress: ((communityId: string) => void) | undefined,
  details: Record<string, unknown>,
) => {
  const logger = useLoggingService()
  if (!onPress) return undefined
  return () => {
    onPress(communityId)
    setTimeout(
      () =>
        logger.logEvent(AnalyticsEvent.COMMUNITY_PROFILE_TAPPED, {
          context: 'groupDiscovery',
          ...details,
        }),
      100,
    )
  }
}
