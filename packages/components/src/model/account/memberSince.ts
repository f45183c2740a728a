import {TranslationEngine} from '@/translations/TranslationEngine'

/** As they are stored, in every language. */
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

/** A stored month in the person's language. */
export const formatMonth = (month: string) => {
  const index = months.indexOf(month)
  if (index < 0) return month
  return new Date(Date.UTC(2024, index)).toLocaleDateString(TranslationEngine.language, {
    month: 'short',
    timeZone: 'UTC',
  })
}
