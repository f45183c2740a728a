import {useSyncExternalStore} from 'react'
import {AppState} from 'react-native'

const subscribe = (onChange: () => void) => {
  const subscription = AppState.addEventListener('change', onChange)
  return () => subscription.remove()
}

const isInForeground = () =>
  AppState.currentState === 'active' || AppState.currentState === 'inactive'

/** Whether the app is on the phone's screen. It may come there while the first one is being drawn. */
export const useIsInForeground = () => useSyncExternalStore(subscribe, isInForeground)
