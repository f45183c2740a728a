import {createElement, useState} from 'react'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {type DateTimeFieldProps, twoDigits} from './clockFields'

/** No event is older. */
const firstYear = 1900

/** The browser's own picker of a day or a time, in the language of the person. */
export function DateTimeField({label, mode, onChange, testID, value}: DateTimeFieldProps) {
  const {day, hour, minute, month, year} = value
  // Each digit of a year makes a date of its own: 0002, 0020, 0202. They stay in the field.
  const [unfinished, setUnfinished] = useState('')
  const stored =
    mode === 'date'
      ? `${year}-${twoDigits(month)}-${twoDigits(day)}`
      : `${twoDigits(hour)}:${twoDigits(minute)}`
  return createElement('input', {
    'aria-label': label,
    'data-testid': testID,
    onBlur: () => setUnfinished(''),
    onChange: (event: {target: {value: string}}) => {
      const [first = 0, second = 0, third = 0] = event.target.value.split(/[-:]/).map(Number)
      // Half a date is none yet.
      if (!event.target.value) return
      if (mode === 'date' && first < firstYear) {
        setUnfinished(event.target.value)
        return
      }
      setUnfinished('')
      onChange(
        mode === 'date' ? {day: third, month: second, year: first} : {hour: first, minute: second},
      )
    },
    style,
    type: mode,
    value: unfinished || stored,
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
