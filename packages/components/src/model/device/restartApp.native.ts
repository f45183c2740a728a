import {reloadAppAsync} from 'expo'
import {fetchUpdateAsync, reloadAsync} from 'expo-updates'
import {setRestartMarker} from './restartMarker'

let isForbidden = false

/** While a script is being installed, a restart would leave it half done. */
export const forbidRestarts = () => {
  isForbidden = true
}

export const allowRestarts = () => {
  isForbidden = false
}

/** Starts the script anew; a downloaded update takes its place then. */
export const restartApp = () => {
  if (isForbidden) return
  setRestartMarker()
  // Only the updates' own way takes the new script; builds without an update server refuse it.
  reloadAsync().catch(() => reloadAppAsync())
}

/** Doesn't wait until the app looks for updates by itself. */
export const installLatestUpdate = async (): Promise<void> => {
  try {
    await fetchUpdateAsync()
  } catch {
    // Nothing new, or no way to it: what was downloaded earlier still comes.
  }
  restartApp()
}
