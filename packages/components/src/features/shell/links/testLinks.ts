import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {signInWithEmailAndPassword} from '@/model/data/firebaseClients'
import {openAppLink} from '@/model/navigation/links/appLinks'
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
