import {useSyncExternalStore} from 'react'
import {AppState} from 'react-native'

const subscribe = (onChange: () => void) => {
  const subscription = AppState.addEventListener('change', onChange)
  return () => subscription.remove()
}

const isInForeground = () =>
  AppState.currentState === 'active' || AppState.currentState === 'inactive'

/** Whether the app is in the foreground. That may change while the first screen is rendered. */
export const useIsInForeground = () => useSyncExternalStore(subscribe, isInForeground)
