import {useIsFocused, useNavigationState} from '@react-navigation/native'
import {useState} from 'react'

/**
 * All tabs mount together. A tab's first screen renders its content once the tab was open or a link
 * has opened a deeper screen in it, and then keeps it.
 */
export const useIsTabOpened = () => {
  const isFocused = useIsFocused()
  const hasDeeperScreen = useNavigationState(({routes}) => routes.length > 1)
  const [wasOpened, setWasOpened] = useState(false)
  const isOpened = wasOpened || isFocused || hasDeeperScreen
  if (isOpened && !wasOpened) setWasOpened(true)
  return isOpened
}
