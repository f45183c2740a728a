import {createContext, useContext} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {t} from '@/translations/translate'
import {eventEnd, type EventRecord} from '../eventRecords'
import {describePlace} from '../rules/describePlace'
import {Url} from '../rules/eventTimes'
import type {CalendarEntry} from './calendarForm'
import {presentCalendarForm} from './presentCalendarForm'

const toEntry = (event: EventRecord): CalendarEntry => ({
  endDate: new Date(eventEnd(event)).toISOString(),
  location: describePlace(event),
  notes: t('events:calendarNote', {link: Url(event)}),
  startDate: new Date(event.timestamp ?? 0).toISOString(),
  title: event.name ?? '',
})

/** Adds events to the device's calendar. */
export const AddToCalendar = {
  presentDialog: async (event: EventRecord, logger: Pick<LoggingService, 'logEvent'>) => {
    const result = await presentCalendarForm(toEntry(event))
    const {action, calendarItemIdentifier, eventIdentifier} = result
    if (action === 'CANCELED') logger.logEvent(AnalyticsEvent.EVENTS_COPY_TO_CALENDAR_CANCELED)
    if (action === 'SAVED') {
      logger.logEvent(AnalyticsEvent.EVENTS_COPY_TO_CALENDAR_SUCCESS, {
        calendarItemIdentifier,
        eventIdentifier,
      })
    }
    return result
  },
}

export const AddToCalendarContext = createContext<typeof AddToCalendar | null>(null)

/** Null without a provider. */
export const useAddToCalendar = () => useContext(AddToCalendarContext)
