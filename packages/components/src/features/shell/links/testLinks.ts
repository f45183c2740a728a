/*
 * Signs in with the credentials from a link's query, then opens the redirect path, or /home
 * without one.
 */
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {signInWithEmailAndPassword} from '@/model/data/firebaseClients'
import {openAppLink} from '@/model/navigation/links/appLinks'
import {type SessionStore, waitForSettings} from './waitForSettings'

/**
 * Lets tests sign in a user of the local emulators:
 * /signin?email=…&password=…&redirect=/topics/…
 */
export const signInByTestLink = async (
  {email = '', password = '', redirect = '/home'}: Record<string, string>,
  store: SessionStore,
) => {
  await signInWithEmailAndPassword(FirebaseAuth(), email, password)
  // The redirect depends on the user's groups, so it has to wait for them.
  await waitForSettings(store)
  openAppLink(redirect)
}
