import {reloadAppAsync} from 'expo'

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
  if (!isForbidden) void reloadAppAsync()
}
