import {AppState} from 'react-native'
import {restartApp} from '@/model/device/restartApp'

type RestartOptions = {
  /** Pressed notifications count too. */
  countOpenedLinks: () => number
  /** Whether a restart would interrupt the user. */
  isBusy: () => boolean
  /** Stores the state that is needed after the restart. */
  prepare: () => Promise<void>
}

/**
 * Restarts with the downloaded update when the app returns after at least `minimumSeconds` in the background.
 * Doesn't restart if the user returned by a link or notification, or was busy, and tries again the next time.
 */
export const installInBackground = (minimumSeconds: number, options: RestartOptions) => {
  const {countOpenedLinks, isBusy, prepare} = options
  let background: {at: number; openedLinks: number; wasBusy: boolean} | undefined
  // Never removed: the restart may be blocked or fail.
  AppState.addEventListener('change', state => {
    if (state === 'background')
      background ??= {at: Date.now(), openedLinks: countOpenedLinks(), wasBusy: isBusy()}
    if (state !== 'active' || !background) return
    const {at, openedLinks, wasBusy} = background
    background = undefined
    const wasAwayLongEnough = Date.now() - at >= minimumSeconds * 1000
    if (!wasAwayLongEnough || wasBusy || isBusy() || countOpenedLinks() !== openedLinks) return
    void prepare().finally(restartApp)
  })
}
