/** In decimal degrees. */
export type DevicePosition = {lat: number; long: number}

/** Firefox and Safari report "prompt" even after the user has allowed the location for this visit. */
let isAllowedForVisit = false

export const isLocationAllowed = async (): Promise<boolean> => {
  const permission = await navigator.permissions?.query({name: 'geolocation'})
  return permission?.state === 'granted' || (permission?.state !== 'denied' && isAllowedForVisit)
}

export const readDevicePosition = (_isAsked = false): Promise<DevicePosition> =>
  new Promise((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      ({coords}) => {
        isAllowedForVisit = true
        resolve({lat: coords.latitude, long: coords.longitude})
      },
      error => {
        // Other errors, such as a timeout, say nothing about the permission.
        if (error.code === 1) isAllowedForVisit = false
        reject(error)
      },
    ),
  )

/** Browsers ask for permission when the position is first read. */
export const askForLocation = async (): Promise<boolean> => {
  try {
    await readDevicePosition()
  } catch {
    return isLocationAllowed()
  }
  return true
}
