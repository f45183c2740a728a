import {addDays, countUnits, daysBetween, startOfDay} from '@/model/time/dates'
import {deviceTimezone} from '@/model/time/deviceTimezone'
import {MINUTE} from '@/model/time/durations'
import {isJapanese} from '@/translations/isJapanese'
import {t} from '@/translations/translate'
import {TranslationEngine} from '@/translations/TranslationEngine'

/** How long ago something happened, in few letters; '' for nothing to tell. */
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
const styles = {
  day: {...clock, day: 'numeric', month: 'short'},
  time: clock,
  weekday: {...clock, weekday: 'short'},
  weekdayAlone: {weekday: 'long'},
  year: {...clock, day: 'numeric', month: 'short', year: 'numeric'},
} as const satisfies Record<string, Intl.DateTimeFormatOptions>

const formatters = new Map<string, Intl.DateTimeFormat>()

/** Making a formatter takes far longer than using it, and every message shows its time. */
const write = (time: number, style: keyof typeof styles) => {
  const {language} = TranslationEngine
  const timeZone = deviceTimezone()
  const key = `${language} ${timeZone} ${style}`
  let formatter = formatters.get(key)
  if (!formatter) {
    formatter = new Intl.DateTimeFormat(language, {...styles[style], timeZone})
    formatters.set(key, formatter)
  }
  return formatter.format(time)
}

/** Day and time as messages show them. */
export const shortenedHumanReadableTimestamp = (time: number, now = Date.now()) => {
  if (!time) return ''
  const daysAgo = daysBetween(time, now)
  if (daysAgo === 0) return t('topicTimestamps:today', {time: write(time, 'time')})
  if (daysAgo === 1) return t('topicTimestamps:yesterday', {time: write(time, 'time')})
  // By itself it would be 9:00 (火), beside 今日 9:00 and 昨日 9:00.
  if (daysAgo < 7 && isJapanese()) return `${write(time, 'weekdayAlone')} ${write(time, 'time')}`
  const style = daysAgo < 7 ? 'weekday' : daysAgo < 180 ? 'day' : 'year'
  return write(time, style).toUpperCase()
}

export const shortenedHumanReadableTime = (time?: Date | null, now?: number) =>
  time ? shortenedHumanReadableTimestamp(time.getTime(), now) : ''

export const isActiveInLastMonth = (time: number, now = Date.now()) =>
  time > startOfDay(addDays(now, -30))

/** Seconds since the start of 2001, from which Apple's calendars count. @public */
export const iosCalendarTimestamp = (time: Date) =>
  Math.trunc((time.getTime() - Date.UTC(2001, 0, 1)) / 1000)
