let isForbidden = false

/** Restarts are blocked while an update is being installed, which they would interrupt. */
export const forbidRestarts = () => {
  isForbidden = true
}

export const allowRestarts = () => {
  isForbidden = false
}

export const restartApp = () => {
  if (!isForbidden) globalThis.location.reload()
}

/** Reloading a page always loads the latest version. */
export const installLatestUpdate = async (): Promise<void> => restartApp()
