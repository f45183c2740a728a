import {FirebaseAuth} from '../../data/FirebaseAuth'
import {signInWithEmailAndPassword} from '../../data/firebaseClients'
import {openAppLink} from '../../navigation/appLinks'
import {type SessionStore, settingsArrived} from './settingsArrived'

/**
 * Lets test tooling sign a person of the local back end in:
 * /signin?email=…&password=…&redirect=/topics/…
 */
export const signInByTestLink = async (
  {email = '', password = '', redirect = '/home'}: Record<string, string>,
  store: SessionStore,
) => {
  await signInWithEmailAndPassword(FirebaseAuth(), email, password)
  await settingsArrived(store)
  openAppLink(redirect)
}
