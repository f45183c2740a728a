import {AppState} from 'react-native'

/** Does it each time that the person comes back to the app, until the answer is called. */
export const onReturnToApp = (work: () => void) => {
  const subscription = AppState.addEventListener('change', state => {
    if (state === 'active') work()
  })
  return () => subscription.remove()
}
