import {AppState} from 'react-native'

/** Calls back whenever the app becomes active. Returns a function that unsubscribes. */
export const onReturnToApp = (callback: () => void) => {
  const subscription = AppState.addEventListener('change', state => {
    if (state === 'active') callback()
  })
  return () => subscription.remove()
}
