import type {Ref} from 'react'
import {TextInput, type TextInputInstance, type TextInputProps} from 'react-native'
import {BottomSheetTextInput} from '../overlays/BottomSheet'

export type NativeTextInputProps = TextInputProps & {
  /** The field stands in a bottom sheet, which then makes room for the keyboard. */
  inBottomSheet?: boolean
  ref?: Ref<TextInputInstance>
}

export function NativeTextInput({inBottomSheet = false, ...inputProps}: NativeTextInputProps) {
  return inBottomSheet ? <BottomSheetTextInput {...inputProps} /> : <TextInput {...inputProps} />
}
