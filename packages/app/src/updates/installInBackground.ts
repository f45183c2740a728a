import {AppState} from 'react-native'
import {restartApp} from '@/model/device/restartApp'

type Person = {
  /** In the middle of something that a restart would lose. */
  isBusy: () => boolean
  lastOpened: () => unknown
  /** Whatever must be known after the restart. */
  prepare: () => Promise<void>
}

/**
 * Restarts into the downloaded script once the app comes back from a long enough absence. Who comes
 * back through a link or a notification wants to see that, and who was in the middle of something goes
 * on with it: then it waits for the next time.
 */
export const installInBackground = (minimumSeconds: number, person: Person) => {
  const {isBusy, lastOpened, prepare} = person
  let left: {at: number; opened: unknown; wasBusy: boolean} | undefined
  // Ends with the script: a restart may be forbidden, or fail.
  AppState.addEventListener('change', state => {
    if (state === 'background') left ??= {at: Date.now(), opened: lastOpened(), wasBusy: isBusy()}
    if (state !== 'active' || !left) return
    const {at, opened, wasBusy} = left
    left = undefined
    const wasAwayLong = Date.now() - at >= minimumSeconds * 1000
    if (!wasAwayLong || wasBusy || isBusy() || lastOpened() !== opened) return
    void prepare().finally(restartApp)
  })
}
