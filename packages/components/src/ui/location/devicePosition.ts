/** In decimal degrees. */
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

/** Browsers ask for permission when the position is first read. */
export const askForLocation = async (): Promise<boolean> => {
  try {
    await readDevicePosition()
  } catch {
    return isLocationAllowed()
  }
  return true
}
