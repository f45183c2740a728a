import type {CalendarEntry, CalendarFormResult} from './calendarForm'

/** A browser has no calendar to write to. */
export const presentCalendarForm = async (_entry: CalendarEntry): Promise<CalendarFormResult> => {
  throw new Error('notAvailable')
}
