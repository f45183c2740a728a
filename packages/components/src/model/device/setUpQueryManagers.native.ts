import {addEventListener} from '@react-native-community/netinfo'
import {focusManager, onlineManager} from '@tanstack/react-query'
import {AppState} from 'react-native'

/**
 * Queries rest while there is no connection and go on when it is back; whoever returns to the app sees
 * what has changed. A browser tells them by itself.
 */
export const setUpQueryManagers = () => {
  const stopNetwork = addEventListener(({isConnected}) =>
    onlineManager.setOnline(isConnected !== false),
  )
  const appState = AppState.addEventListener('change', state =>
    focusManager.setFocused(state !== 'background'),
  )
  return () => {
    stopNetwork()
    appState.remove()
  }
}
