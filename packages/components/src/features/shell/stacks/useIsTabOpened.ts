import {useIsFocused, useNavigationState} from '@react-navigation/native'
import {useState} from 'react'

/**
 * The tabs mount together. The first screen of each draws its content once it has been seen, or
 * once a link has put a deeper screen above it, and keeps it from then on.
 */
export const useIsTabOpened = () => {
  const isFocused = useIsFocused()
  const hasDeeperScreen = useNavigationState(({routes}) => routes.length > 1)
  const [wasOpened, setWasOpened] = useState(false)
  const isOpened = wasOpened || isFocused || hasDeeperScreen
  if (isOpened && !wasOpened) setWasOpened(true)
  return isOpened
}
