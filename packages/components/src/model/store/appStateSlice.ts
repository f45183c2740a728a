import {createAction, createReducer} from '@reduxjs/toolkit'
import {AppReset} from './appActions'

export type AppStateState = {
  /** When the user last declined each prompt. */
  impressionLastTimestamp?: Record<string, number>
  lastSeenAppVersion?: string
}

const initialState: AppStateState = {impressionLastTimestamp: {}, lastSeenAppVersion: ''}

/** The user declined a prompt; the payload is the prompt's key. */
export const ImpressionHappened = createAction<string>('appState/ImpressionHappened')
export const UpdateLastSeenAppVersion = createAction<string>('appState/UpdateLastSeenAppVersion')

export const AppStateReducer = createReducer(initialState, builder =>
  builder
    .addCase(ImpressionHappened, (state, {payload}) => {
      state.impressionLastTimestamp ??= {}
      state.impressionLastTimestamp[payload] = Date.now()
    })
    .addCase(UpdateLastSeenAppVersion, (state, {payload}) => {
      state.lastSeenAppVersion = payload
    })
    .addCase(AppReset, () => initialState),
)
