import {
  EntityTypes,
  getCalendars,
  getDefaultCalendarSync,
  requestCalendarPermissions,
} from 'expo-calendar'
import {Platform} from 'react-native'
import {systemClosingTime, withSystemWindow} from '@/model/device/systemWindows'
import type {CalendarEntry, CalendarFormResult} from './calendarForm'

/** Android has no default calendar, so this picks a writable one, preferably the primary one. */
const findCalendar = async () => {
  if (Platform.OS === 'ios') return getDefaultCalendarSync()
  const calendars = (await getCalendars(EntityTypes.EVENT)).filter(
    ({allowsModifications}) => allowsModifications,
  )
  return calendars.find(({isPrimary}) => isPrimary) ?? calendars[0]
}

/** Opens the system's form. Rejects with "permissionNotGranted" if the user denies access to the calendar. */
export const presentCalendarForm = async (entry: CalendarEntry): Promise<CalendarFormResult> => {
  // Requests write-only access. The system asks the user only once.
  const {granted} = await requestCalendarPermissions(true)
  if (!granted) throw new Error('permissionNotGranted')
  const calendar = await findCalendar()
  if (!calendar) throw new Error('noCalendar')
  const {action, id} = await withSystemWindow(async () => {
    const result = await calendar.addEventWithForm(entry)
    if (Platform.OS === 'ios') await new Promise(resolve => setTimeout(resolve, systemClosingTime))
    return result
  })
  if (action === 'saved') {
    // expo-calendar has a single id for both.
    const identifier = id ?? undefined
    return {action: 'SAVED', calendarItemIdentifier: identifier, eventIdentifier: identifier}
  }
  return {action: action === 'done' ? 'DONE' : 'CANCELED'}
}
