import {NavigationContext} from '@react-navigation/native'
import {useContext} from 'react'

/**
 * Runs a callback after a slow request, once its screen is focused: a user who has opened another
 * screen meanwhile isn't interrupted, and continues on return.
 */
export const useContinueWhenFocused = () => {
  const screen = useContext(NavigationContext)
  return (onFocused: () => void) => {
    if (!screen || screen.isFocused()) {
      onFocused()
      return
    }
    const unsubscribe = screen.addListener('focus', () => {
      unsubscribe()
      onFocused()
    })
  }
}
