import {createAction} from '@reduxjs/toolkit'

export type UserDeviceRecord = {
  appVersion?: string
  instanceId?: string
  loginTimestamp?: number
  notificationToken?: string
  notificationTokenInvalid?: boolean
  os?: string
  permissions?: Record<string, string>
  timezone?: string
}

/** The payload maps permissions to their last reported status. */
export const PermissionsChanged = createAction<Record<string, string>>(
  'userDevices/PermissionsChanged',
)

export const UserDevicesLoaded = createAction<Record<string, UserDeviceRecord>>(
  'userDevices/UserDevicesLoaded',
)
