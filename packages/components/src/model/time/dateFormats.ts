import {TranslationEngine} from '@/translations/TranslationEngine'
import {deviceTimezone} from './deviceTimezone'

type DateFormatOptions = Omit<Intl.DateTimeFormatOptions, 'dateStyle' | 'timeZone'> & {
  /** Android formats the longer styles as 2026/12/30 in Japanese. Use `month: 'long'` and so on instead. */
  dateStyle?: 'short'
}

/**
 * Creates a function that formats times in the app's language, by default in the device's time zone. Call it
 * outside of components: the function caches its formatters, because creating one is slow.
 */
export const createDateFormat = (options: DateFormatOptions) => {
  const formatters = new Map<string, Intl.DateTimeFormat>()
  return (time: number, timeZone = deviceTimezone()) => {
    const {language} = TranslationEngine
    const key = `${language} ${timeZone}`
    let formatter = formatters.get(key)
    if (!formatter) {
      formatter = new Intl.DateTimeFormat(language, {...options, timeZone})
      formatters.set(key, formatter)
    }
    return formatter.format(time)
  }
}

const date = {day: 'numeric', month: 'long', year: 'numeric'} as const
const formatDateAndWeekday = createDateFormat({...date, weekday: 'long'})

/** For example "December 30, 2026". */
export const formatLongDate = createDateFormat(date)

/** Formats a day such as "2026-12-30" as "Wednesday, December 30, 2026". */
export const formatFullDay = (day: string) => formatDateAndWeekday(Date.parse(day), 'UTC')

/** For example "December 2026". */
export const formatMonthAndYear = createDateFormat({month: 'long', year: 'numeric'})
