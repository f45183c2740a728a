import {TranslationEngine} from '@/translations/TranslationEngine'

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

/** Translates a stored month into the user's language. */
export const formatMonth = (month: string) => {
  const index = months.indexOf(month)
  if (index < 0) return month
  return new Date(Date.UTC(2024, index)).toLocaleDateString(TranslationEngine.language, {
    month: 'short',
    timeZone: 'UTC',
  })
}
