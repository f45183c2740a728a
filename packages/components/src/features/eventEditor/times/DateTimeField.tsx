import {type CSSProperties, useEffect, useRef} from 'react'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {type DateTimeFieldProps, twoDigits} from './clockFields'

/** No event is older. */
const firstYear = 1900

/** The browser's own picker of a day or a time, in the language of the person. */
export function DateTimeField({label, mode, onChange, testID, value}: DateTimeFieldProps) {
  const {day, hour, minute, month, year} = value
  const field = useRef<HTMLInputElement>(null)
  const shown =
    mode === 'date'
      ? `${year}-${twoDigits(month)}-${twoDigits(day)}`
      : `${twoDigits(hour)}:${twoDigits(minute)}`
  // While somebody types, each digit makes another date or none at all: those stay in the field.
  const show = () => {
    if (field.current && field.current.value !== shown) field.current.value = shown
  }
  useEffect(() => {
    if (document.activeElement !== field.current) show()
  })
  return (
    <input
      aria-label={label}
      data-testid={testID}
      defaultValue={shown}
      onBlur={show}
      onChange={({target}) => {
        const [first = 0, second = 0, third = 0] = target.value.split(/[-:]/).map(Number)
        // Half a date is none yet, nor is the year 0202.
        if (!target.value || (mode === 'date' && first < firstYear)) return
        onChange(
          mode === 'date'
            ? {day: third, month: second, year: first}
            : {hour: first, minute: second},
        )
      }}
      ref={field}
      style={style}
      type={mode}
    />
  )
}

const style: CSSProperties = {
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
