import {useSetAtom} from 'jotai'
import {useEffect, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  askForLocation,
  type DevicePosition,
  isLocationAllowed,
  readDevicePosition,
} from './devicePosition'
import {
  LocationPermissionsAlert,
  ShowLocationPermissionsAlertAtom,
} from './LocationPermissionsAlert'

const permission = {permission: 'location'}

/** Ignores errors: the search also works without a position. */
const updatePosition = (setPosition: (position: DevicePosition) => void, isUserRequest = false) =>
  readDevicePosition(isUserRequest).then(setPosition, () => undefined)

/** The device's location, if the user allows it. Only read automatically when `isEnabled`. */
export const useDeviceLocation = (isEnabled: boolean) => {
  const logger = useLoggingService()
  const setIsAlertVisible = useSetAtom(ShowLocationPermissionsAlertAtom)
  const [deviceLocation, setDeviceLocation] = useState<DevicePosition | null>(null)
  const [hasLocationPermissions, setHasLocationPermissions] = useState(false)

  const getCurrentLocation = async () => {
    const position = await readDevicePosition(true)
    setDeviceLocation(position)
    return position
  }

  const requestLocationPermissions = async ({showAlert}: {showAlert: boolean}) => {
    let isGranted = await isLocationAllowed()
    if (!isGranted) {
      logger.logEvent(AnalyticsEvent.Permissions_SystemPrompt, permission)
      isGranted = await askForLocation()
      logger.logEvent(
        isGranted
          ? AnalyticsEvent.Permissions_SystemPrompt_Allow
          : AnalyticsEvent.Permissions_SystemPrompt_Reject,
        permission,
      )
    }
    if (isGranted) void updatePosition(setDeviceLocation, showAlert)
    else if (showAlert) setIsAlertVisible(true)
  }

  useEffect(() => {
    if (!isEnabled) return
    void isLocationAllowed().then(isAllowed => {
      setHasLocationPermissions(isAllowed)
      if (isAllowed) void updatePosition(setDeviceLocation)
    })
  }, [isEnabled])

  return {
    NoPermissionsAlertComponent: LocationPermissionsAlert,
    checkPermissions: isLocationAllowed,
    deviceLocation,
    getCurrentLocation,
    hasLocationPermissions,
    requestLocationPermissions,
  }
}
