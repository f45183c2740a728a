import {authClient, getIdTokenResult, type User} from './firebaseClients'
import {untilRequestsReleased} from './deferredRequests'

/** The sign-in client; its operations are the functions of `firebaseClients`. */
export const FirebaseAuth = () => authClient()

/** What the back end says now of a person's rights. */
export const fetchClaims = async (user: User) => {
  await untilRequestsReleased()
  return (await getIdTokenResult(user, true)).claims
}
