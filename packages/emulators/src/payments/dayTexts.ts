import {localTime} from '../events/localTime.ts'
import type {BilingualText} from '../records/readerLanguage.ts'

/** Formats a date in the given time zone, in both languages. */
export const describeDay = (time: number, zone: string): BilingualText => {
  const day = localTime(time, zone).toPlainDate()
  const format = (language: string) => day.toLocaleString(language, {dateStyle: 'long'})
  return [format('en-US'), format('ja-JP')]
}
