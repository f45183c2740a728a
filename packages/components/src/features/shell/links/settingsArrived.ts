import {type AuthRootState, selectActiveUserId} from '../../auth/authSelectors'
import {
  selectUserSettingsFetched,
  type UserSettingsRootState,
} from '../../auth/userSettingsSelectors'
import {releaseListeners} from '../../data/listenerHold'
import type {AppStore} from '../../store/store'

export type SessionStore = Pick<
  AppStore<AuthRootState & UserSettingsRootState>,
  'getState' | 'subscribe'
>

/** Somebody is signed in, and the app knows their groups. */
export const settingsArrived = (store: SessionStore) =>
  new Promise<void>(resolve => {
    releaseListeners()
    const check = () => {
      const state = store.getState()
      if (!selectActiveUserId(state) || !selectUserSettingsFetched(state)) return
      stop()
      resolve()
    }
    const stop = store.subscribe(check)
    check()
  })
