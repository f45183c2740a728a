import {
  EntityTypes,
  getCalendars,
  getDefaultCalendarSync,
  requestCalendarPermissions,
} from 'expo-calendar'
import {Platform} from 'react-native'
import {withSystemWindow} from '@/model/device/systemWindows'
import type {CalendarEntry, CalendarFormResult} from './calendarForm'

/** Android has no default calendar: the first that takes entries, the owner's own if there is one. */
const findCalendar = async () => {
  if (Platform.OS === 'ios') return getDefaultCalendarSync()
  const calendars = (await getCalendars(EntityTypes.EVENT)).filter(
    ({allowsModifications}) => allowsModifications,
  )
  return calendars.find(({isPrimary}) => isPrimary) ?? calendars[0]
}

/** Opens the phone's own form; whoever has refused the calendar is told by "permissionNotGranted". */
export const presentCalendarForm = async (entry: CalendarEntry): Promise<CalendarFormResult> => {
  // Asks nobody twice. Writing is all that is needed.
  const {granted} = await requestCalendarPermissions(true)
  if (!granted) throw new Error('permissionNotGranted')
  const calendar = await findCalendar()
  if (!calendar) throw new Error('noCalendar')
  const {action, id} = await withSystemWindow(() => calendar.addEventWithForm(entry))
  if (action === 'saved') {
    // The library knows an entry and its event by the same id.
    const identifier = id ?? undefined
    return {action: 'SAVED', calendarItemIdentifier: identifier, eventIdentifier: identifier}
  }
  return {action: action === 'done' ? 'DONE' : 'CANCELED'}
}
