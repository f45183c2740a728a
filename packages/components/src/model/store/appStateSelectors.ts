import type {AppStateState} from './appStateSlice'

type AppStateRootState = {appState: AppStateState}

/** When the person last turned the prompt down, 0 for never. */
export const impressionLastTimestampSelector = ({appState}: AppStateRootState, prompt: string) =>
  appState.impressionLastTimestamp?.[prompt] ?? 0

export const selectLastSeenAppVersion = ({appState}: AppStateRootState) =>
  appState.lastSeenAppVersion ?? ''
