import type {TextInputInstance} from 'react-native'

/** A browser's field knows another call for it. */
export const moveCaret = (field: TextInputInstance | null, position: number) => {
  if (typeof HTMLTextAreaElement !== 'undefined' && field instanceof HTMLTextAreaElement) {
    field.setSelectionRange(position, position)
  } else field?.setSelection(position, position)
}
