import type {ClockTime} from '@/model/time/dates'

export type DateTimeFieldProps = {
  /** Where the wheel of an Apple phone begins; other pickers know no such end. */
  earliest?: ClockTime
  label: string
  mode: 'date' | 'time'
  onChange: (change: Partial<ClockTime>) => void
  testID?: string
  value: ClockTime
}

export const twoDigits = (number: number) => String(number).padStart(2, '0')
