import {authClient, getIdTokenResult, type User} from './firebaseClients'
import {untilRequestsReleased} from './deferredRequests'

/** The Firebase Auth client, for use with the functions of `firebaseClients`. */
export const FirebaseAuth = () => authClient()

/** Fetches the user's current custom claims instead of the cached ones. */
export const fetchClaims = async (user: User) => {
  await untilRequestsReleased()
  return (await getIdTokenResult(user, true)).claims
}
