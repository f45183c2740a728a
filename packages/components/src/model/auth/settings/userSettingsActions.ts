import {createAction} from '@reduxjs/toolkit'
import type {NetworkRecord, UserSettingsRecord} from './userSettingsRecord'

/** The signed-in user's complete settings record was loaded or has changed. */
export const UserSettingsChanged = createAction<UserSettingsRecord>(
  'userSettings/UserSettingsChanged',
)

/** `network` is empty if it no longer exists. */
export const NetworkChanged = createAction<{network?: NetworkRecord | null; networkId: string}>(
  'userSettings/NetworkChanged',
)

export const ToggleChatInfoVisible = createAction('userSettings/ToggleChatInfoVisible')
export const HideChatInfo = createAction('userSettings/HideChatInfo')
