import {addEventListener} from '@react-native-community/netinfo'
import {focusManager, onlineManager} from '@tanstack/react-query'
import {AppState} from 'react-native'

/**
 * Tells React Query about the connection and the app state, so that it pauses queries offline and refetches
 * stale data when the user returns. Returns a clean-up function.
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
