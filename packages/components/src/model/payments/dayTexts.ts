import {toClockTime} from '@/model/time/dates'
import {isJapanese} from '@/translations/isJapanese'

const months = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')

const ordinalSuffix = (day: number) => {
  if (day >= 11 && day <= 13) return 'th'
  return ['th', 'st', 'nd', 'rd'][day % 10] ?? 'th'
}

const formatDate = (time: number, toEnglish: (day: number) => string) => {
  const {day, month, year} = toClockTime(time)
  if (isJapanese()) return `${year}年${month}月${day}日`
  return `${months[month - 1]} ${toEnglish(day)}, ${year}`
}

/** "May 5, 2026", "2026年5月5日" */
export const formatDay = (time: number) => formatDate(time, String)

/** "May 5th, 2026", "2026年5月5日" */
export const formatOrdinalDay = (time: number) =>
  formatDate(time, day => `${day}${ordinalSuffix(day)}`)
