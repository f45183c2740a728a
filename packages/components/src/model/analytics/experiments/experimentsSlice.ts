import {createSlice, type PayloadAction} from '@reduxjs/toolkit'

export type FlagValue = boolean | string

export type ExperimentsSliceState = {
  /** Decides, for as long as the installation lives, which variants it gets. */
  experimentDiversionKey: string
  /** Set by hand; they beat everything else. */
  flagOverrides: Record<string, FlagValue>
}

const initialState: ExperimentsSliceState = {experimentDiversionKey: '', flagOverrides: {}}

const experimentsSlice = createSlice({
  initialState,
  name: 'experiments',
  reducers: {
    ExperimentDiversionKeyInitialized: (state, {payload}: PayloadAction<string>) => {
      state.experimentDiversionKey ||= payload
    },
    ExperimentFlagOverridden: (
      state,
      {payload}: PayloadAction<{flagName: string; value: FlagValue}>,
    ) => {
      state.flagOverrides = {...state.flagOverrides, [payload.flagName]: payload.value}
    },
    ExperimentFlagsReset: (state, {payload}: PayloadAction<Record<string, FlagValue>>) => {
      state.flagOverrides = payload
    },
  },
})

export const {ExperimentDiversionKeyInitialized, ExperimentFlagOverridden, ExperimentFlagsReset} =
  experimentsSlice.actions
export const ExperimentsReducer = experimentsSlice.reducer
