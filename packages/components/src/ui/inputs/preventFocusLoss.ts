import {Platform} from 'react-native'

/** Keeps the focus in a text field when an element next to it is pressed. Browsers would move the focus. */
export const preventFocusLoss: object | undefined = Platform.select({
  web: {onMouseDown: (event: {preventDefault: () => void}) => event.preventDefault()},
})
