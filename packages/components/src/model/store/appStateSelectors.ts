import type {AppStateState} from './appStateSlice'

type AppStateRootState = {appState: AppStateState}

/** When the user last declined the prompt; 0 for never. */
export const impressionLastTimestampSelector = ({appState}: AppStateRootState, prompt: string) =>
  appState.impressionLastTimestamp?.[prompt] ?? 0

export const selectLastSeenAppVersion = ({appState}: AppStateRootState) =>
  appState.lastSeenAppVersion ?? ''
