import {Platform} from 'react-native'
import {LaunchArgumentOverrides} from '@/config/LaunchArgumentOverrides'
import {BuildSettings} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {ExperimentConfig} from '@/model/analytics/experiments/ExperimentConfig'
import {Experiments} from '@/model/analytics/experiments/Experiments'
import {ExperimentFlagsReset} from '@/model/analytics/experiments/experimentsSlice'
import {safeInitSentry, startPerformanceSpan} from '@/model/analytics/services/errorReporting'
import type {RootState} from '@/model/store/RootState'
import {openStoreStorage} from '@/model/store/storage/openStoreStorage'
import {type StartedStore, startStore} from '@/model/store/store'
import {persistBlacklist, resumePoints, rootReducer} from './rootReducer'

let started: StartedStore<RootState> | undefined

const start = () => {
  // First, because browsers read the persisted state asynchronously while the rest initializes.
  const storage = openStoreStorage()
  const {BUILD_VARIANT} = GetZorviConfig(BuildSettings.BUILD_VARIANT)
  const {disableExperiments, flagOverrides = {}} = LaunchArgumentOverrides
  safeInitSentry()
  return startStore<RootState>({
    logError: (message, data) => AppLoggingService.logError(new Error(message), message, data),
    onRestored: store => {
      if (disableExperiments) store.dispatch(ExperimentFlagsReset(flagOverrides))
      const experiments = disableExperiments ? [] : ExperimentConfig
      Experiments.initialize(store, experiments, Platform.OS, BUILD_VARIANT)
    },
    openRestoreSpan: () => startPerformanceSpan('StorePersist'),
    persistBlacklist: persistBlacklist,
    reducer: rootReducer,
    resumePoints,
    storage,
  })
}

/**
 * Returns the app's store, and creates it on the first call. A notification may need it before the
 * app renders.
 */
export const startAppStore = () => (started ??= start())
