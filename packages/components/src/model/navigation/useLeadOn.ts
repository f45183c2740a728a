import {NavigationContext} from '@react-navigation/native'
import {useContext} from 'react'

/**
 * Goes on once an answer has come. It may take long: whoever has gone elsewhere meanwhile stays there,
 * and goes on if they come back to the screen.
 */
export const useContinueWhenFocused = () => {
  const screen = useContext(NavigationContext)
  return (goOn: () => void) => {
    if (!screen || screen.isFocused()) {
      goOn()
      return
    }
    const forget = screen.addListener('focus', () => {
      forget()
      goOn()
    })
  }
}
