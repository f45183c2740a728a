import type {ClockTime} from '../../../model/data/dates'

export type DateTimeFieldProps = {
  label: string
  mode: 'date' | 'time'
  onChange: (change: Partial<ClockTime>) => void
  testID?: string
  value: ClockTime
}

export const twoDigits = (number: number) => String(number).padStart(2, '0')
