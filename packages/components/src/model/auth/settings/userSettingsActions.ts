import {createAction} from '@reduxjs/toolkit'
import type {NetworkRecord, UserSettingsRecord} from './userSettingsRecord'

/** The signed-in person's whole record, as it now is. */
export const UserSettingsChanged = createAction<UserSettingsRecord>(
  'userSettings/UserSettingsChanged',
)

/** Without a network the id leads nowhere any more. */
export const NetworkChanged = createAction<{network?: NetworkRecord | null; networkId: string}>(
  'userSettings/NetworkChanged',
)

export const ToggleChatInfoVisible = createAction('userSettings/ToggleChatInfoVisible')
export const HideChatInfo = createAction('userSettings/HideChatInfo')
