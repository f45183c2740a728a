import {authClient} from './firebaseClients'

/** The sign-in client; its operations are the functions of `firebaseClients`. */
export const FirebaseAuth = () => authClient()
