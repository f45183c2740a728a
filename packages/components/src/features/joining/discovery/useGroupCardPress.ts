import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'

/** Opens the group first and logs the press afterwards, so that logging doesn't delay the navigation. */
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
