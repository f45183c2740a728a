import {useState} from 'react'
import type {TextInputProps} from 'react-native'

type FocusHandler = NonNullable<TextInputProps['onFocus']>
type BlurHandler = NonNullable<TextInputProps['onBlur']>

/** Tracks whether a text field has focus. */
export const useFieldFocus = ({onBlur, onFocus}: Pick<TextInputProps, 'onBlur' | 'onFocus'>) => {
  const [isFocused, setIsFocused] = useState(false)
  const handleOnBlur: BlurHandler = event => {
    setIsFocused(false)
    onBlur?.(event)
  }
  const handleOnFocus: FocusHandler = event => {
    setIsFocused(true)
    onFocus?.(event)
  }
  return {handleOnBlur, handleOnFocus, isFocused}
}
