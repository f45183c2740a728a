import {createDateFormat} from '@/model/time/dateFormats'

/** Month names as stored, regardless of the language. */
export const months: readonly string[] = [
  'Jan',
  'Feb',
  'Mar',
  'Apr',
  'May',
  'Jun',
  'Jul',
  'Aug',
  'Sep',
  'Oct',
  'Nov',
  'Dec',
]

const formatShortMonth = createDateFormat({month: 'short'})

/** Translates a stored month into the user's language. */
export const formatMonth = (month: string) => {
  const index = months.indexOf(month)
  if (index < 0) return month
  return formatShortMonth(Date.UTC(2024, index), 'UTC')
}
