import type {ClockTime} from '@/model/time/dates'

export type DateTimeFieldProps = {
  label: string
  mode: 'date' | 'time'
  onChange: (change: Partial<ClockTime>) => void
  testID?: string
  value: ClockTime
}

export const twoDigits = (number: number) => String(number).padStart(2, '0')
