import {
  configureStore,
  createAction,
  type Middleware,
  type Reducer,
  type Store,
} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {AppColdStart, AppReset} from './appActions'
import {batchNotifications} from './batchNotifications'
import {catchReducerErrors} from './catchReducerErrors'
import {createListeners} from './createListeners'
import {onMovedToBackground} from './onMovedToBackground'
import {openStoreStorage} from './storage/openStoreStorage'
import {restoreSlice} from './storage/restoreSlice'
import {type LogError, StatePersistence} from './storage/StatePersistence'
import type {StoreStorage} from './storage/StoreStorage'
import type {AppDispatch} from './thunk'

export type AppStore<State> = Omit<Store<State>, 'dispatch'> & {dispatch: AppDispatch}

/** Reports to the RestoreGate when the state is restored. */
export type Persistor = {
  flush: () => Promise<void>
  isRestored: () => boolean
  subscribe: (listener: () => void) => () => void
}

export type StartedStore<State> = {
  persistor: Persistor
  /**
   * Ends the performance span of the restore. The RestoreGate calls it just before the first
   * render.
   */
  storePersistSpanDone: () => void
  store: AppStore<State>
}

type StoreSetUp<State> = {
  logError: LogError
  /** Runs after the state is restored and AppColdStart is dispatched, before the first render. */
  onRestored?: (store: AppStore<State>) => void
  /** Starts a performance span for the restore, and returns a function that ends it. */
  openRestoreSpan?: () => () => void
  persistBlacklist: readonly string[]
  reducer: Reducer<State>
  resumePoints?: readonly string[]
  storage?: StoreStorage
}

const StateRestored = createAction<Record<string, unknown>>('app/StateRestored')

/** Merges the stored slices into the initial ones. */
const withRestore =
  <State extends object>(reducer: Reducer<State>): Reducer<State> =>
  (state, action) => {
    if (!state || !StateRestored.match(action)) return reducer(state, action)
    const restored = Object.entries(state).map(([slice, first]) => [
      slice,
      restoreSlice(first, action.payload[slice]),
    ])
    return {...state, ...Object.fromEntries(restored)}
  }

/** Creates the store and starts restoring it. Called once at start-up, before the first render. */
export const startStore = <State extends object>(setUp: StoreSetUp<State>): StartedStore<State> => {
  const storePersistSpanDone = setUp.openRestoreSpan?.() ?? (() => undefined)
  const persistence = new StatePersistence({
    leaveOut: setUp.persistBlacklist,
    logError: setUp.logError,
    resumePoints: setUp.resumePoints,
    storage: setUp.storage ?? openStoreStorage(),
  })
  const persistChanges: Middleware =
    ({getState}) =>
    next =>
    action => {
      const result = next(action)
      persistence.stateChanged(getState())
      // On sign-out, the user's data must be removed from the device at once.
      if (AppReset.match(action) || SigningOutAction.match(action)) void persistence.flush()
      return result
    }
  const store = configureStore({
    reducer: withRestore(setUp.reducer),
    middleware: getDefaultMiddleware =>
      getDefaultMiddleware({immutableCheck: false, serializableCheck: false}).concat(
        catchReducerErrors,
        persistChanges,
      ),
    enhancers: getDefaultEnhancers =>
      getDefaultEnhancers({autoBatch: false}).concat(batchNotifications),
  })

  const listeners = createListeners()
  let isRestored = false
  const restore = async () => {
    store.dispatch(StateRestored(await persistence.restore()))
    store.dispatch(AppColdStart())
    try {
      setUp.onRestored?.(store)
    } catch (error) {
      setUp.logError('Setting up after the restore failed', {error: String(error)})
    }
    isRestored = true
    listeners.notify()
  }
  void restore()
  onMovedToBackground(() => void persistence.flush())

  return {
    persistor: {
      flush: () => persistence.flush(),
      isRestored: () => isRestored,
      subscribe: listeners.subscribe,
    },
    store,
    storePersistSpanDone,
  }
}
