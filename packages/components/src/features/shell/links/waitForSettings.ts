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

/**
 * Calls the listener once the user is signed in and their settings are loaded, before any screen
 * renders them.
 */
export const onSettingsLoaded = (store: SessionStore, listener: () => void) => {
  releaseRequests()
  const check = () => {
    const state = store.getState()
    if (!selectActiveUserId(state) || !selectUserSettingsFetched(state)) return
    stop()
    listener()
  }
  const stop = store.subscribe(check)
  check()
}

export const waitForSettings = (store: SessionStore) =>
  new Promise<void>(resolve => onSettingsLoaded(store, resolve))
