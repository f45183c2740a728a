/*
 * Stores what experiments need between reads: the installation's key and the manually set flag
 * values. `ExperimentDiversion` writes the key, and `ExperimentState` reads the manual values on
 * each lookup.
 */
import {createSlice, type PayloadAction} from '@reduxjs/toolkit'

export type FlagValue = boolean | string

export type ExperimentsSliceState = {
  /** Random key of the installation that determines its variants. */
  experimentDiversionKey: string
  /** Manually set values; they take precedence over experiments and defaults. */
  flagOverrides: Record<string, FlagValue>
}

const initialState: ExperimentsSliceState = {experimentDiversionKey: '', flagOverrides: {}}

const experimentsSlice = createSlice({
  initialState,
  name: 'experiments',
  reducers: {
    ExperimentDiversionKeyInitialized: (state, {payload}: PayloadAction<string>) => {
      // An existing key is kept, since a new one would move the installation to other variants.
      state.experimentDiversionKey ||= payload
    },
    ExperimentFlagOverridden: (
      state,
      {payload}: PayloadAction<{flagName: string; value: FlagValue}>,
    ) => {
      state.flagOverrides = {...state.flagOverrides, [payload.flagName]: payload.value}
    },
    ExperimentFlagsReset: (state, {payload}: PayloadAction<Record<string, FlagValue>>) => {
      // The payload replaces all manual values: `{}` clears them, while other content becomes the
      // new set.
      state.flagOverrides = payload
    },
  },
})

export const {ExperimentDiversionKeyInitialized, ExperimentFlagOverridden, ExperimentFlagsReset} =
  experimentsSlice.actions
export const ExperimentsReducer = experimentsSlice.reducer
