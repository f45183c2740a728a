import type {TextInputProps} from 'react-native'
import {useBottomSheetKeyboard} from '../overlays/BottomSheet'

type FocusHandler = NonNullable<TextInputProps['onFocus']>
type BlurHandler = NonNullable<TextInputProps['onBlur']>

/** Tells an enclosing bottom sheet when the keyboard belongs to one of its fields. */
export const useTextInputWithBottomSheet = ({
  onBlur,
  onFocus,
}: Pick<TextInputProps, 'onBlur' | 'onFocus'>) => {
  const sheetKeyboard = useBottomSheetKeyboard()
  const handleOnFocus: FocusHandler = event => {
    sheetKeyboard?.claim(event.nativeEvent.target)
    onFocus?.(event)
  }
  const handleOnBlur: BlurHandler = event => {
    sheetKeyboard?.release(event.nativeEvent.target)
    onBlur?.(event)
  }
  return {handleOnBlur, handleOnFocus}
}
