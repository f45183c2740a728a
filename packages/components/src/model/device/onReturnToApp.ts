import {AppState} from 'react-native'

/** Does it each time that the person comes back to the app, until the answer is called. */
export const onReturnToApp = (callback: () => void) => {
  const subscription = AppState.addEventListener('change', state => {
    if (state === 'active') callback()
  })
  return () => subscription.remove()
}
