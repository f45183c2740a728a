import {type AuthRootState, selectActiveUserId} from '../auth/authSelectors'
import {selectUserSettingsFetched, type UserSettingsRootState} from '../auth/userSettingsSelectors'
import {FirebaseAuth} from '../data/FirebaseAuth'
import {signInWithEmailAndPassword} from '../data/firebaseClients'
import type {AppStore} from '../store/store'
import {openAppLink} from './appLinks'

type SignedInStore = Pick<AppStore<AuthRootState & UserSettingsRootState>, 'getState' | 'subscribe'>

const settled = (store: SignedInStore) =>
  new Promise<void>(resolve => {
    const check = () => {
      const state = store.getState()
      if (!selectActiveUserId(state) || !selectUserSettingsFetched(state)) return
      stop()
      resolve()
    }
    const stop = store.subscribe(check)
    check()
  })

/**
 * Lets test tooling sign a person of the local back end in:
 * /signin?email=…&password=…&redirect=/topics/…
 */
export const signInByTestLink = async (
  {email = '', password = '', redirect = '/home'}: Record<string, string>,
  store: SignedInStore,
) => {
  await signInWithEmailAndPassword(FirebaseAuth(), email, password)
  await settled(store)
  openAppLink(redirect)
}
