import {addEventListener} from '@react-native-community/netinfo'
import {focusManager, onlineManager} from '@tanstack/react-query'
import {AppState} from 'react-native'
import {reconnectDatabase} from '@/model/data/firebaseClients'

/** In ms: Android's database client notices a lost connection only when it sends a keep-alive, every 45 seconds. */
const keepAliveInterval = 45_000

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
  let leftAt = Infinity
  const appState = AppState.addEventListener('change', state => {
    if (state === 'active' && Date.now() - leftAt > keepAliveInterval) reconnectDatabase()
    leftAt = state === 'background' ? Date.now() : Infinity
    focusManager.setFocused(state !== 'background')
  })
  return () => {
    stopNetwork()
    appState.remove()
  }
}
