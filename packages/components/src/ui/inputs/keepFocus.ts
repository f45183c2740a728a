import {Platform} from 'react-native'

/** For what is pressed beside a field: in browsers a press would take the focus from the field. */
export const preventFocusLoss: object | undefined = Platform.select({
  web: {onMouseDown: (event: {preventDefault: () => void}) => event.preventDefault()},
})
