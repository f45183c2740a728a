import {type CSSProperties, useEffect, useRef} from 'react'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {type DateTimeFieldProps, twoDigits} from './dateTimeFieldProps'

/** Years outside this range are incomplete or wrong input. */
const [firstYear, lastYear] = [1900, 9999]

/** The browser's date or time input, which uses the browser's language. */
export function DateTimeField({label, mode, onChange, testID, value}: DateTimeFieldProps) {
  const {day, hour, minute, month, year} = value
  const field = useRef<HTMLInputElement>(null)
  const inputValue =
    mode === 'date'
      ? `${year}-${twoDigits(month)}-${twoDigits(day)}`
      : `${twoDigits(hour)}:${twoDigits(minute)}`
  // The input is uncontrolled, because typing produces incomplete or wrong dates. It is synced when not
  // focused.
  const syncInput = () => {
    if (field.current && field.current.value !== inputValue) field.current.value = inputValue
  }
  useEffect(() => {
    if (document.activeElement !== field.current) syncInput()
  })
  return (
    <input
      aria-label={label}
      data-testid={testID}
      defaultValue={inputValue}
      // Without a maximum, Chromium accepts six digits for the year, so a whole date can end up there.
      max={mode === 'date' ? `${lastYear}-12-31` : undefined}
      onBlur={({target}) => {
        const [typedYear = 0, typedMonth = 0, typedDay = 0] = target.value.split('-').map(Number)
        // "27" typed for 2027.
        if (mode === 'date' && typedYear > 0 && typedYear < 100) {
          onChange({day: typedDay, month: typedMonth, year: 2000 + typedYear})
        }
        syncInput()
      }}
      onChange={({target}) => {
        const [first = 0, second = 0, third = 0] = target.value.split(/[-:]/).map(Number)
        // Ignores incomplete input: an empty value, or a year like 0202 while typing 2027.
        if (!target.value || (mode === 'date' && (first < firstYear || first > lastYear))) return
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
