import {useState} from 'react'
import type {TextInputProps} from 'react-native'
import {useBottomSheetKeyboard} from '../overlays/BottomSheet'

type FocusHandler = NonNullable<TextInputProps['onFocus']>
type BlurHandler = NonNullable<TextInputProps['onBlur']>

/** Follows a field's focus, and tells an enclosing bottom sheet when the keyboard is for it. */
export const useTextInputWithBottomSheet = ({
  onBlur,
  onFocus,
}: Pick<TextInputProps, 'onBlur' | 'onFocus'>) => {
  const [isFocused, setIsFocused] = useState(false)
  const sheetKeyboard = useBottomSheetKeyboard()
  const handleOnFocus: FocusHandler = event => {
    setIsFocused(true)
    sheetKeyboard?.claim(event.nativeEvent.target)
    onFocus?.(event)
  }
  const handleOnBlur: BlurHandler = event => {
    setIsFocused(false)
    sheetKeyboard?.release(event.nativeEvent.target)
    onBlur?.(event)
  }
  return {handleOnBlur, handleOnFocus, isFocused}
}
