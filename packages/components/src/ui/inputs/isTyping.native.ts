import {TextInput} from 'react-native'

/** Whether a field has the keys, also while the person is in another app. */
export const isTyping = (): boolean => TextInput.State.currentlyFocusedInput() !== null
