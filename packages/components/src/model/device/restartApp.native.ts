import {reloadAppAsync} from 'expo'
import {fetchUpdateAsync, reloadAsync} from 'expo-updates'
import {setRestartMarker} from './restartMarker'

let isForbidden = false

/** Restarts are blocked while an update is being installed, which they would interrupt. */
export const forbidRestarts = () => {
  isForbidden = true
}

export const allowRestarts = () => {
  isForbidden = false
}

/** Reloads the app, with the latest update if one was downloaded. */
export const restartApp = () => {
  if (isForbidden) return
  setRestartMarker()
  // Only `reloadAsync` applies an update, but it rejects in builds without an update server.
  reloadAsync().catch(() => reloadAppAsync())
}

/** Installs an update without waiting for the next automatic check. */
export const installLatestUpdate = async (): Promise<void> => {
  try {
    await fetchUpdateAsync()
  } catch {
    // There is no update, or no connection. An update that was downloaded earlier is still applied.
  }
  restartApp()
}
