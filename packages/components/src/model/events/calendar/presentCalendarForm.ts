import type {CalendarEntry, CalendarFormResult} from './calendarForm'

/** The format of Google Calendar: 20240327T214652Z. */
const toStamp = (time: string) => time.replace(/\.\d+/, '').replaceAll(/[-:]/g, '')

/** Web pages can't access the device's calendar, so this opens Google Calendar's form, filled in. */
export const presentCalendarForm = async (entry: CalendarEntry): Promise<CalendarFormResult> => {
  const query = new URLSearchParams({
    action: 'TEMPLATE',
    dates: `${toStamp(entry.startDate)}/${toStamp(entry.endDate)}`,
    details: entry.notes,
    location: entry.location,
    text: entry.title,
  })
  const form = `https://calendar.google.com/calendar/render?${query}`
  globalThis.open(form, '_blank', 'noopener')
  return {action: 'DONE'}
}
