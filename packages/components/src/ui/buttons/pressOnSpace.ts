import {Platform} from 'react-native'

/** Browsers trigger elements that aren't buttons with Enter only; users expect Space to work too. */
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
