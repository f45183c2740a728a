import {createDateFormat} from '@/model/time/dateFormats'
import {isSameDay, isSameZone} from '@/model/time/dates'
import {deviceTimezone} from '@/model/time/deviceTimezone'
import {t} from '@/translations/translate'

const date = {day: 'numeric', month: 'short'} as const
const time = {hour: 'numeric', minute: 'numeric'} as const

const createFormats = (timeZoneName?: 'short') => ({
  date: createDateFormat({...date, timeZoneName, weekday: 'short', year: 'numeric'}),
  dateTime: createDateFormat({...date, ...time, timeZoneName, weekday: 'short'}),
  dayLabel: createDateFormat({...date, timeZoneName, weekday: 'long'}),
  dayLabelWithYear: createDateFormat({...date, timeZoneName, weekday: 'long', year: 'numeric'}),
  time: createDateFormat({...time, timeZoneName}),
})
const formats = createFormats()
const formatsWithZone = createFormats('short')

const format = (
  timestamp: number,
  kind: keyof typeof formats,
  timeZone?: string,
  showZone = false,
) => {
  try {
    return (showZone ? formatsWithZone : formats)[kind](timestamp, timeZone)
  } catch {
    return '???'
  }
}

const isInOtherZone = (viewerZone: string, eventZone?: string) =>
  !!eventZone && !isSameZone(viewerZone, eventZone)

/** The heading of a day in an event list. Omits the current year. */
export const EventListViewLabel = (start: number, now = Date.now(), viewerZone?: string) => {
  const isThisYear = new Date(start).getFullYear() === new Date(now).getFullYear()
  return format(start, isThisYear ? 'dayLabel' : 'dayLabelWithYear', viewerZone)
}

export const HumanReadableDate = (timestamp: number, viewerZone?: string) =>
  format(timestamp, 'date', viewerZone)

/**
 * Shows the time in the viewer's zone. The zone's abbreviation is added if the event is in another one, or
 * with `showZone`.
 */
export const HumanReadableDateAndTime = (
  timestamp: number,
  viewerZone = deviceTimezone(),
  eventZone?: string,
  showZone = false,
) => format(timestamp, 'dateTime', viewerZone, showZone || isInOtherZone(viewerZone, eventZone))

/** Shows only the start if there is no end. */
export const HumanReadableDateAndTimeRange = (
  start: number,
  end: number,
  viewerZone = deviceTimezone(),
  eventZone?: string,
) => {
  if (!end) return HumanReadableDateAndTime(start, viewerZone, eventZone)
  const kind = isSameDay(start, end, viewerZone) ? 'time' : 'dateTime'
  const endText = format(end, kind, viewerZone, isInOtherZone(viewerZone, eventZone))
  return t('shared:range', {from: format(start, 'dateTime', viewerZone), to: endText})
}
