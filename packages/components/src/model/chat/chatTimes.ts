import {createDateFormat} from '@/model/time/dateFormats'
import {addDays, countUnits, daysBetween, startOfDay} from '@/model/time/dates'
import {MINUTE} from '@/model/time/durations'
import {isJapanese} from '@/translations/isJapanese'
import {t} from '@/translations/translate'

/** Formats the time since the last activity in abbreviated form; '' if unknown or too long ago. */
export const getAbbreviatedLastActivityString = (now: number, time: number) => {
  if (!now || !time) return ''
  const minutes = Math.round((now - time) / MINUTE)
  if (minutes <= 0) return t('topicTimestamps:abbrevNow')
  if (minutes < 60) return t('topicTimestamps:abbrevMinutesAgo', {minutes})
  const hours = Math.round((now - time) / (60 * MINUTE))
  if (hours < 24) return t('topicTimestamps:abbrevHoursAgo', {hours})
  const days = Math.round(countUnits(time, now, 'days'))
  if (days < 7) return t('topicTimestamps:abbrevDaysAgo', {days})
  const weeks = Math.round(countUnits(time, now, 'weeks'))
  if (weeks <= 8) return t('topicTimestamps:abbrevWeeksAgo', {weeks})
  const months = Math.round(countUnits(time, now, 'months'))
  return months <= 3 ? t('topicTimestamps:abbrevMonthsAgo', {months}) : ''
}

const clock = {hour: 'numeric', minute: 'numeric'} as const
const formats = {
  day: createDateFormat({...clock, day: 'numeric', month: 'short'}),
  time: createDateFormat(clock),
  weekday: createDateFormat({...clock, weekday: 'short'}),
  weekdayAlone: createDateFormat({weekday: 'long'}),
  year: createDateFormat({...clock, day: 'numeric', month: 'short', year: 'numeric'}),
}

/** Formats the day and time of a message. */
export const shortenedHumanReadableTimestamp = (time: number, now = Date.now()) => {
  if (!time) return ''
  const daysAgo = daysBetween(time, now)
  if (daysAgo === 0) return t('topicTimestamps:today', {time: formats.time(time)})
  if (daysAgo === 1) return t('topicTimestamps:yesterday', {time: formats.time(time)})
  // Intl would format this as 9:00 (火), which doesn't match 今日 9:00 and 昨日 9:00.
  if (daysAgo < 7 && isJapanese()) return `${formats.weekdayAlone(time)} ${formats.time(time)}`
  const style = daysAgo < 7 ? 'weekday' : daysAgo < 180 ? 'day' : 'year'
  return formats[style](time).toUpperCase()
}

export const shortenedHumanReadableTime = (time?: Date | null, now?: number) =>
  time ? shortenedHumanReadableTimestamp(time.getTime(), now) : ''

export const isActiveInLastMonth = (time: number, now = Date.now()) =>
  time > startOfDay(addDays(now, -30))

/** Seconds since 1 January 2001, the epoch of Apple's calendar API. @public */
export const iosCalendarTimestamp = (time: Date) =>
  Math.trunc((time.getTime() - Date.UTC(2001, 0, 1)) / 1000)
