import {createSelector} from '@reduxjs/toolkit'
import {Platform} from 'react-native'
import type {UserDevicesState} from './userDevicesSlice'

export type UserDevicesRootState = {userDevices: Partial<UserDevicesState>}

const nothing = {}

export const selectDevicePermissions = (state: UserDevicesRootState): Record<string, string> =>
  state.userDevices.permissions ?? nothing

export const selectUserDevices = (
  state: UserDevicesRootState,
): NonNullable<UserDevicesState['devices']> => state.userDevices.devices ?? nothing

/** On the web, whether the user has the app on any device. Always true in the app. */
export const selectHasZorviMobileApp = createSelector(
  selectUserDevices,
  devices =>
    Platform.OS !== 'web' || Object.values(devices).some(device => Boolean(device.appVersion)),
)
