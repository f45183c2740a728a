import {AppState} from 'react-native'
import {restartApp} from '@/model/device/restartApp'

/**
 * Restarts into the downloaded script once the app comes back from a long enough absence. Who comes
 * back through a link or a notification wants to see that: then it waits for the next time.
 */
export const installInBackground = (minimumSeconds: number, lastOpened: () => unknown) => {
  let left: {at: number; opened: unknown} | undefined
  const subscription = AppState.addEventListener('change', state => {
    if (state === 'background') left = {at: Date.now(), opened: lastOpened()}
    if (state !== 'active' || !left) return
    const wasAwayLong = Date.now() - left.at >= minimumSeconds * 1000
    if (!wasAwayLong || lastOpened() !== left.opened) return
    subscription.remove()
    restartApp()
  })
}
