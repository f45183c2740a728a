import {restartApp} from '@zorvi/components/src/features/data/restartApp'
import {AppState} from 'react-native'

/** Restarts into the downloaded script once the app comes back from a long enough absence. */
export const installInBackground = (minimumSeconds: number) => {
  let leftAt = 0
  const subscription = AppState.addEventListener('change', state => {
    if (state === 'background') leftAt = Date.now()
    if (state !== 'active' || !leftAt || Date.now() - leftAt < minimumSeconds * 1000) return
    subscription.remove()
    restartApp()
  })
}
