import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {EventRecord} from '@/model/events/eventRecords'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

type EventPlace = Pick<EventRecord, 'eventId' | 'location' | 'locationData'>

/** "Upper deck · Harbour Square" */
export const describePlace = ({location, locationData}: EventPlace) =>
  [location, locationData?.label].filter(Boolean).join(' · ').trim()

/** Looks an event's place up on a map outside the app; nothing where only words tell of it. */
export const useOpenMap = ({eventId, locationData}: EventPlace) => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const label = locationData?.label
  if (!label) return undefined
  return () => {
    logger.logEvent(AnalyticsEvent.EVENTS_LOCATION, {eventId})
    const query = encodeURIComponent(label)
    navigation.goToExternalUri(`https://www.google.com/maps/search/?api=1&query=${query}`)
  }
}
