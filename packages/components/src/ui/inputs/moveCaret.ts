import type {TextInputInstance} from 'react-native'

/** DOM elements use a different method than React Native's inputs. */
export const moveCaret = (field: TextInputInstance | null, position: number) => {
  if (typeof HTMLTextAreaElement !== 'undefined' && field instanceof HTMLTextAreaElement) {
    field.setSelectionRange(position, position)
  } else field?.setSelection(position, position)
}
