import {createAction, createReducer} from '@reduxjs/toolkit'
import {AppReset} from './appActions'

export type AppStateState = {
  /** When the person last turned each prompt down. */
  impressionLastTimestamp?: Record<string, number>
  lastSeenAppVersion?: string
}

const initialState: AppStateState = {impressionLastTimestamp: {}, lastSeenAppVersion: ''}

/** The person turned a prompt down; the payload is the prompt's key. */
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
