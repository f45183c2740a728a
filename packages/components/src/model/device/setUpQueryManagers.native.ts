import {addEventListener} from '@react-native-community/netinfo'
import {focusManager, onlineManager} from '@tanstack/react-query'
import {AppState} from 'react-native'
import {reconnectDatabase} from '@/model/data/firebaseClients'

/**
 * Tells React Query about the connection and the app state, so that it pauses queries offline and refetches
 * stale data when the user returns. Also reconnects the database. Returns a clean-up function.
 */
export const setUpQueryManagers = () => {
  const stopNetwork = addEventListener(({isConnected}) => {
    const isOnline = isConnected !== false
    // First, because queries refetch as soon as they know that the device is online.
    if (isOnline && !onlineManager.isOnline()) reconnectDatabase()
    onlineManager.setOnline(isOnline)
  })
  const appState = AppState.addEventListener('change', state =>
    focusManager.setFocused(state !== 'background'),
  )
  return () => {
    stopNetwork()
    appState.remove()
  }
}
