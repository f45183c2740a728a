let isForbidden = false

/** While a script is being installed, a restart would leave it half done. */
export const forbidRestarts = () => {
  isForbidden = true
}

export const allowRestarts = () => {
  isForbidden = false
}

export const restartApp = () => {
  if (!isForbidden) globalThis.location.reload()
}

/** A page always runs the newest script once it is loaded again. */
export const installLatestUpdate = async (): Promise<void> => restartApp()
