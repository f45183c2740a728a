/*
 * Waits until the store has both an active user and fetched settings, then notifies once, through
 * a callback or a promise.
 */
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectUserSettingsFetched,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {releaseRequests} from '@/model/data/deferredRequests'
import type {AppStore} from '@/model/store/store'

export type SessionStore = Pick<
  AppStore<AuthRootState & UserSettingsRootState>,
  'getState' | 'subscribe'
>

/** Calls once somebody is signed in and the app knows their groups, before any screen draws them. */
export const onSettingsArrived = (store: SessionStore, listener: () => void) => {
  releaseRequests()
  const check = () => {
    const state = store.getState()
    if (!selectActiveUserId(state) || !selectUserSettingsFetched(state)) return
    // Unsubscribes first, so that a store change made by the listener can't call it again.
    stop()
    listener()
  }
  const stop = store.subscribe(check)
  // Covers a store that is ready already. It has to follow the subscription, because `check` uses
  // `stop`.
  check()
}

export const settingsArrived = (store: SessionStore) =>
  new Promise<void>(resolve => onSettingsArrived(store, resolve))
