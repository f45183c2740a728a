import type {CalendarEntry, CalendarFormResult} from './calendarForm'

/** As a web calendar reads it: 20240327T214652Z. */
const toStamp = (time: string) => time.replace(/\.\d+/, '').replaceAll(/[-:]/g, '')

/** A page can't reach the device's calendar: a web calendar shows its own form, filled in. */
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
