import {toClockTime} from '../data/dates'

const months = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')

const ending = (day: number) => {
  if (day >= 11 && day <= 13) return 'th'
  return ['th', 'st', 'nd', 'rd'][day % 10] ?? 'th'
}

/** "May 5, 2026", in every language: the texts around it are English too. */
export const formatEnglishDay = (time: number) => {
  const {day, month, year} = toClockTime(time)
  return `${months[month - 1]} ${day}, ${year}`
}

/** "May 5th, 2026" */
export const formatEnglishOrdinalDay = (time: number) => {
  const {day, month, year} = toClockTime(time)
  return `${months[month - 1]} ${day}${ending(day)}, ${year}`
}
