/** Decimal degrees. */
export type DevicePosition = {lat: number; long: number}

export const isLocationAllowed = async (): Promise<boolean> => {
  const permission = await navigator.permissions?.query({name: 'geolocation'})
  return permission?.state === 'granted'
}

export const readDevicePosition = (_isAsked = false): Promise<DevicePosition> =>
  new Promise((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      ({coords}) => resolve({lat: coords.latitude, long: coords.longitude}),
      reject,
    ),
  )

/** A browser asks when it is first told to read the position. */
export const askForLocation = async (): Promise<boolean> => {
  try {
    await readDevicePosition()
  } catch {
    return isLocationAllowed()
  }
  return true
}

/** A page can't open the browser's settings. */
export const openAppSettings = async (): Promise<void> => undefined
