import type {ClockTime} from '@/model/time/dates'

export type DateTimeFieldProps = {
  /** The earliest time on the iOS wheel. Ignored on other platforms. */
  earliest?: ClockTime
  label: string
  mode: 'date' | 'time'
  onChange: (change: Partial<ClockTime>) => void
  testID?: string
  value: ClockTime
}

export const twoDigits = (number: number) => String(number).padStart(2, '0')
