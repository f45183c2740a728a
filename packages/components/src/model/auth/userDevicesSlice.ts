import {createSlice, isAnyOf} from '@reduxjs/toolkit'
import {AppReset} from '@/model/store/appActions'
import {SigningOutAction} from './authActions'
import {PermissionsChanged, type UserDeviceRecord, UserDevicesLoaded} from './userDevicesActions'

export type UserDevicesState = {
  devices: Record<string, UserDeviceRecord>
  permissions: Record<string, string>
}

const initialState: UserDevicesState = {devices: {}, permissions: {}}

const userDevicesSlice = createSlice({
  name: 'userDevices',
  initialState,
  reducers: {},
  extraReducers: builder =>
    builder
      .addCase(PermissionsChanged, (state, {payload}) => ({...state, permissions: payload}))
      .addCase(UserDevicesLoaded, (state, {payload}) => ({...state, devices: payload}))
      .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
})

export const UserDevicesReducer = userDevicesSlice.reducer
