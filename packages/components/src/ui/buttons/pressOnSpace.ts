import {Platform} from 'react-native'

/** For what is pressed and is no button: browsers answer only Enter there, people expect Space too. */
export const pressOnSpace = (press: (() => void) | undefined): object | undefined =>
  Platform.OS === 'web' && press
    ? {
        onKeyDown: (event: {key: string; preventDefault: () => void}) => {
          if (event.key !== ' ') return
          event.preventDefault()
          press()
        },
      }
    : undefined
