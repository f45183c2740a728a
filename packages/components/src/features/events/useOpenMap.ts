import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {EventRecord} from '@/model/events/eventRecords'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

type EventPlace = Pick<EventRecord, 'eventId' | 'locationData'>

/** Returns a function that opens the event's location in Google Maps, or undefined without a map location. */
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
