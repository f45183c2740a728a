import {createElement} from 'react'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {type DateTimeFieldProps, twoDigits} from './clockFields'

/** The browser's own picker of a day or a time, in the language of the person. */
export function DateTimeField({label, mode, onChange, testID, value}: DateTimeFieldProps) {
  const {day, hour, minute, month, year} = value
  const shown =
    mode === 'date'
      ? `${year}-${twoDigits(month)}-${twoDigits(day)}`
      : `${twoDigits(hour)}:${twoDigits(minute)}`
  return createElement('input', {
    'aria-label': label,
    'data-testid': testID,
    onChange: (event: {target: {value: string}}) => {
      const [first = 0, second = 0, third = 0] = event.target.value.split(/[-:]/).map(Number)
      // Half a date is none yet.
      if (!event.target.value) return
      onChange(
        mode === 'date' ? {day: third, month: second, year: first} : {hour: first, minute: second},
      )
    },
    style,
    type: mode,
    value: shown,
  })
}

const style = {
  backgroundColor: 'transparent',
  border: `1px solid ${NewPalette.grey[200]}`,
  borderRadius: StyleConstants.ROUNDNESS,
  boxSizing: 'border-box',
  color: NewPalette.fg,
  flex: 1,
  font: '16px Roboto, sans-serif',
  height: 48,
  minWidth: 0,
  padding: '0 12px',
}
