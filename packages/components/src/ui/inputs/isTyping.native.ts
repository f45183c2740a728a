import {TextInput} from 'react-native'

/** Whether a text field has focus, even while the app is in the background. */
export const isTyping = (): boolean => TextInput.State.currentlyFocusedInput() !== null
