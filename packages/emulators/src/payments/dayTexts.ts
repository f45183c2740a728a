import {localTime} from '../events/clock.ts'
import type {BilingualText} from '../records/readerLanguage.ts'

/** A day as people write it, where they are. */
export const describeDay = (time: number, zone: string): BilingualText => {
  const day = localTime(time, zone).toPlainDate()
  const write = (language: string) => day.toLocaleString(language, {dateStyle: 'long'})
  return [write('en-US'), write('ja-JP')]
}
